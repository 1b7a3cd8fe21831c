import type { ChangeOptions } from '../../router/change.ts'
import { t } from '../../texts.ts'
import { ReminderTool, type ToolWithReminders } from '../toolkit/reminderTool.ts'
import type { CalmingActivity, CalmingReminder, CalmingStrategiesContext } from './calmingReminder.ts'

declare module '../../appEvents.ts' {
  interface AppEvents {
    'event:calmingStrategiesContextSet': CalmingStrategiesContext | null | undefined
    'event:calmingStrategiesContextChanged': CalmingStrategiesContext | null | undefined
  }
}

const tool: ToolWithReminders = {
  context: 'calmingStrategiesContext',
  items: 'reminders',
  address: '/account/calming',
  mainState: 'app.calming-strategies',
  wizardState: 'app.calming-strategies-wizard',
  wizardActivity: 'COMPLETED_ANXIETY_CALMING_STRATEGY_WIZARD',
  waiting: 'calmingRemindersToSync',
  reminder: {
    type: 'CALMING_REMINDER',
    title: 'CALMING_REMINDER_NOTIFICATION_TITLE',
    text: 'CALMING_REMINDER_NOTIFICATION_TEXT',
  },
}

/** What calms the member, and when they want to be reminded of it. */
export class CalmingService extends ReminderTool<CalmingReminder, CalmingStrategiesContext> {
  readonly CONTEXT_SET_EVENT = 'event:calmingStrategiesContextSet'
  readonly CONTEXT_CHANGED_EVENT = 'event:calmingStrategiesContextChanged'

  protected defineTool() {
    return tool
  }

  setCalmingStrategiesContext(context?: CalmingStrategiesContext | null) {
    this.hold(context)
  }

  updateCalmingStrategiesContext() {
    return this.refetch()
  }

  /** Those that are held: copy them before a screen changes them. */
  getReminders() {
    return this.items
  }

  hasReminders() {
    return this.hasItems()
  }

  getReminderById(id: number) {
    return this.itemById(id)
  }

  /** What the app offers. */
  getActivities(): CalmingActivity[] {
    return [...(this.context?.systemActivities ?? [])].sort((one, other) => one.ordinate - other.ordinate)
  }

  getReminderActiveActivities({ activities }: CalmingReminder) {
    return activities.filter(({ active }) => active === true)
  }

  isReminderTurnedOn(reminder: CalmingReminder) {
    return this.isReminding(reminder)
  }

  canStartReminder(reminder: CalmingReminder) {
    return this.hasActiveEntry(reminder)
  }

  canTurnOnReminder(reminder: CalmingReminder) {
    return this.hasActiveEntry(reminder)
  }

  getDefaultReminder(number: number): CalmingReminder {
    return {
      id: null,
      title: t('CALM_REMINDER_TITLE_PLACEHOLDER', { number }),
      notificationTime: '12:00',
      notificationId: null,
      activities: [],
    }
  }

  protected override post(reminder: Partial<CalmingReminder>) {
    return super.post({ ...reminder, id: undefined })
  }

  createReminder(reminder: CalmingReminder, isActiveReminder = true) {
    return this.create(reminder, 'CLAM_STRATEGIES_REMINDER_CREATE_ERROR', isActiveReminder)
  }

  /** Rejects once the member has been told. */
  updateReminder(id: number, changes: Partial<CalmingReminder>) {
    const update = this.change(id, (reminder) => ({ ...reminder, ...changes }))
    return this.showing(update, 'CLAM_STRATEGIES_REMINDER_UPDATE_ERROR')
  }

  turnOnReminder(id: number) {
    return this.switchReminder(id, true)
  }

  turnOffReminder(id: number) {
    return this.switchReminder(id, false)
  }

  goToCalmingStrategies(options?: ChangeOptions) {
    return this.open(options)
  }

  /** Rejects when there is nothing to open. */
  async goToReminder(id: number) {
    const reminder = this.getReminderById(id)
    if (!reminder) throw new Error('NOT_FOUND')
    if (!this.canStartReminder(reminder)) throw new Error('INACTIVE')
    await this.navigation.navigate('app.calming-reminder', { id })
  }

  goToReminderCreate(reminder: CalmingReminder, fromWizard: boolean) {
    return this.navigation.navigate('app.calming-reminder-create', { reminder, fromWizard })
  }

  goToReminderEdit(reminder: CalmingReminder) {
    return this.navigation.navigate('app.calming-reminder-edit', { reminder })
  }

  goToCalmingStrategiesWizard() {
    return this.navigation.navigate('app.calming-strategies-wizard')
  }

  protected activeEntries(reminder: CalmingReminder) {
    return this.getReminderActiveActivities(reminder).map(({ name }) => name)
  }

  /** It has entries of its own for the activities that were offered. */
  protected override changedTo(added: CalmingReminder, reminder: CalmingReminder) {
    const chosen = this.getReminderActiveActivities(reminder).map((each) => each.calmingActivityId ?? each.id)
    const activities = added.activities.map((entry) => ({
      ...entry,
      active: chosen.includes(entry.calmingActivityId ?? entry.id),
    }))
    return { ...super.changedTo(added, reminder), activities }
  }

  protected findFreeId(isTaken: (id: number) => boolean) {
    return this.notifications.getEmptyCalmingReminderId(isTaken)
  }

  protected goToItem(id: number) {
    return this.goToReminder(id)
  }
}
