/*
 * Keeps the member's sleep routines on top of `ReminderTool`, which holds the context and does the
 * saving, deleting and switching of reminders. What is added here is the bedtime: it is worked out
 * from `notificationTime` when routines are read, and turned back into `notificationTime` when
 * they are created or updated. Screens get copies and hand their changes back through
 * `createRoutine` and `updateRoutine`.
 */
import { copyOf } from '../../helpers/copyOf.ts'
import type { ChangeOptions } from '../../router/change.ts'
import { t } from '../../texts.ts'
import { ReminderTool, type ToolWithReminders } from '../toolkit/reminderTool.ts'
import { bedTimeOf, notificationTimeOf } from './bedTime.ts'
import type { SleepRoutine, SleepRoutineContext } from './sleepRoutine.ts'

declare module '../../appEvents.ts' {
  interface AppEvents {
    'event:sleepRoutineContextSet': SleepRoutineContext | null | undefined
    'event:sleepRoutineContextChanged': SleepRoutineContext | null | undefined
  }
}

const tool: ToolWithReminders = {
  context: 'sleepRoutineContext',
  items: 'routines',
  address: '/account/sleepRoutines',
  mainState: 'app.sleep-routines',
  wizardState: 'app.sleep-routine-wizard',
  wizardActivity: 'COMPLETED_ANXIETY_SLEEP_ROUTINE_WIZARD',
  waiting: 'sleepRoutinesToSync',
  reminder: {
    type: 'SLEEP_ROUTINE_REMINDER',
    title: 'SLEEP_ROUTINE_NOTIFICATION_TITLE',
    text: 'SLEEP_ROUTINE_NOTIFICATION_TEXT',
  },
}

/** How the member gets to sleep. */
export class SleepRoutineService extends ReminderTool<SleepRoutine, SleepRoutineContext> {
  readonly CONTEXT_SET_EVENT = 'event:sleepRoutineContextSet'
  readonly CONTEXT_CHANGED_EVENT = 'event:sleepRoutineContextChanged'

  protected defineTool() {
    return tool
  }

  setSleepRoutineContext(context?: SleepRoutineContext | null) {
    this.hold(context)
  }

  updateSleepRoutineContext() {
    return this.refetch()
  }

  /** Copies: screens may change them. */
  getRoutines(): SleepRoutine[] {
    // The bedtime is computed anew on each read, whatever the held item says: 21:30 with
    // `remindEarly` gives 22:00.
    return copyOf(this.items).map((routine) => ({ ...routine, bedTime: bedTimeOf(routine) }))
  }

  getRoutineById(id: number) {
    return this.getRoutines().find((routine) => routine.id === id)
  }

  getRoutinesCount() {
    return this.items.length
  }

  hasRoutines() {
    return this.hasItems()
  }

  /** What a new routine is made of. */
  getCategories() {
    // These are the held defaults themselves, not copies. Copy them before changing anything, as
    // `getDefaultRoutine` does.
    return this.context?.defaultCategories ?? []
  }

  getRoutineCategoryByKey({ categories }: SleepRoutine, key: string) {
    return categories.find((category) => category.key === key)
  }

  isRoutineTurnedOn(routine: SleepRoutine) {
    return this.isReminding(routine)
  }

  canStartRoutine(routine: SleepRoutine) {
    return this.hasActiveEntry(routine)
  }

  canTurnOnRoutine(routine: SleepRoutine) {
    return this.hasActiveEntry(routine)
  }

  /**
   * A routine to start editing from, not saved yet, hence the null ids. A missing number or 0
   * counts as 1. With bedtime 22:00 and an early reminder, `notificationTime` becomes 21:30.
   */
  getDefaultRoutine(routineNumber?: number): SleepRoutine {
    const times = { bedTime: '22:00', remindEarly: true }
    return {
      id: null,
      title: `${t('SLEEP_ROUTINE')} ${routineNumber || 1}`,
      ...times,
      notificationTime: notificationTimeOf(times),
      notificationId: null,
      categories: copyOf(this.getCategories()),
    }
  }

  createRoutine(routine: SleepRoutine) {
    // Writes to the object that was passed in. Whatever `notificationTime` it had is replaced by
    // the one that follows from its bedtime.
    routine.notificationTime = notificationTimeOf(routine)
    return this.create(routine, 'SLEEP_ROUTINE_CREATE_ERROR')
  }

  async updateRoutine(id: number, changes: Partial<SleepRoutine>) {
    // Being offline has to reject here, before the change is begun.
    await this.refuseOffline()
    const update = this.change(id, (latest) => {
      // The order matters: the old bedtime is worked out with the old `remindEarly`, and only then
      // do the changes apply. Stored as 21:30 with an early reminder, the bedtime is 22:00;
      // switching `remindEarly` off keeps 22:00 and moves the reminder there. Computed after the
      // merge, the bedtime would slip to 21:30.
      const routine = { ...latest, bedTime: bedTimeOf(latest), ...changes }
      // Comes last, so a `notificationTime` among the changes has no effect. Change `bedTime` or
      // `remindEarly` instead.
      return { ...routine, notificationTime: notificationTimeOf(routine) }
    })
    return this.showing(update, 'SLEEP_ROUTINE_UPDATE_ERROR')
  }

  /** Rejects when the member has thought better of it. */
  async removeRoutine(id: number) {
    await this.overlays.modalPopup.confirm({
      title: t('ARE_YOU_SURE'),
      template: t('REMOVE_SLEEP_ROUTINE_CONFIRM'),
      confirmText: t('REMOVE_SLEEP_ROUTINE_CONFIRM_BUTTON'),
      isDeletion: true,
    })
    // Reached only after the confirmation. The question stands outside `showing`, so declining
    // isn't reported as a failed removal.
    await this.showing(this.delete(id), 'SLEEP_ROUTINE_REMOVE_ERROR')
  }

  turnOnRoutine(id: number) {
    return this.switchReminder(id, true)
  }

  turnOffRoutine(id: number) {
    return this.switchReminder(id, false)
  }

  goToSleepRoutines(options?: ChangeOptions) {
    return this.open(options)
  }

  /** Rejects when there is nothing to walk through. */
  async goToSleepRoutine(id: number) {
    const routine = this.getRoutineById(id)
    if (!routine) throw new Error('NOT_FOUND')
    // Checked after the lookup, so callers can tell a routine that is gone from one without an
    // active step.
    if (!this.canStartRoutine(routine)) throw new Error('INACTIVE')
    await this.navigation.navigate('app.sleep-routine', { id })
  }

  async goToSleepRoutineEdit(id: number, options?: ChangeOptions) {
    const routine = this.getRoutineById(id)
    if (!routine) throw new Error('NOT_FOUND')
    // The routine that goes along is a copy, so the edit screen can change it without touching the
    // held one.
    await this.navigation.navigate('app.sleep-routine-edit', { id, routine }, options)
  }

  goToSleepRoutineAddNew() {
    return this.navigation.navigate('app.sleep-routine-new')
  }

  goToSleepRoutineWizard() {
    return this.navigation.navigate('app.sleep-routine-wizard')
  }

  /** To the list, or Home when the routine was opened from its reminder. */
  exitSleepRoutine() {
    if (this.backToMainState()) return
    // There was no list to go back to. Clearing the history and replacing the current screen keep
    // the closed routine off the way back from Home.
    this.navigation.clearHistory()
    void this.navigation.navigate('app.home', {}, { replace: true })
  }

  protected activeEntries({ categories }: SleepRoutine) {
    // Steps of all categories in one list, in their stored order; switched-off ones drop out, and
    // the titles of the rest are returned.
    const steps = categories.flatMap((category) => category.steps)
    return steps.filter(({ active }) => active).map(({ title }) => title)
  }

  protected findFreeId(isTaken: (id: number) => boolean) {
    return this.notifications.getEmptySleepRoutineReminderId(isTaken)
  }

  protected goToItem(id: number) {
    return this.goToSleepRoutine(id)
  }
}
