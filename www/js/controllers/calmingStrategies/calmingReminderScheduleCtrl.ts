import type { StateParams } from '../../app.routes.ts'
import { AccountService } from '../../clientservices/account/accountService.ts'
import type {
  CalmingActivity,
  CalmingReminder,
} from '../../clientservices/calmingStrategies/calmingReminder.ts'
import { CalmingService } from '../../clientservices/calmingStrategies/calmingService.ts'
import { wizardCompletedModal } from '../../clientservices/calmingStrategies/modals.ts'
import { Drafts } from '../../clientservices/core/drafts.ts'
import { service } from '../../foundation/reactive.ts'
import { ScreenCtrl, type ScreenState } from '../../foundation/screenCtrl.ts'
import { changesOf } from '../../helpers/changesOf.ts'
import { copyOf } from '../../helpers/copyOf.ts'
import type { TextKey } from '../../texts.ts'

type Given = StateParams['app.calming-reminder-create']

declare module '../../clientservices/core/drafts.ts' {
  interface DraftForms {
    /** Its name. */
    [reminder: `calmingReminder ${number}`]: string
  }
}

const LONGEST_TITLE = 30

/** Name, time and choice of a calm moment: of a new one, or of one that the member changes. */
export class CalmingReminderScheduleCtrl extends ScreenCtrl<Given> {
  private readonly calming = service(CalmingService)
  private readonly drafts = service(Drafts)
  private readonly given = this.state.params.reminder
  /** A copy: the held record and the choice of the wizard change only with what is saved. */
  readonly reminder = copyOf(this.given ?? this.calming.getDefaultReminder(1))
  readonly choices = this.activities().map(({ id, name, active }) => ({ id, name, checked: !!active }))
  private readonly before = JSON.stringify(this.reminder)
  private readonly place = `calmingReminder ${this.reminder.id ?? 0}` as const
  private isSaving = false

  constructor(state: ScreenState<Given>) {
    super(state)
    this.reminder.title = this.drafts.get(this.place) ?? this.reminder.title
    this.watch(
      () => this.reminder.title,
      (title) => this.drafts.keep(this.place, title),
    )
  }

  override beforeEnter() {
    // A link and a reload bring no reminder.
    if (!this.given) void this.calming.goToCalmingStrategies({ replace: true })
  }

  /** Whoever leaves a reminder as it was has given the new name up. */
  override left() {
    if (this.reminder.id !== null) this.drafts.drop(this.place)
  }

  readonly error = this.derived((): TextKey | undefined => {
    const { length } = this.reminder.title
    if (length === 0) return 'CALM_REMINDER_TITLE_REQUIRED_ERROR'
    return length > LONGEST_TITLE ? 'CALM_REMINDER_TITLE_MAX_LENGTH_ERROR' : undefined
  })
  readonly canSave = this.derived(
    () => !this.error && (this.reminder.id === null || JSON.stringify(this.reminder) !== this.before),
  )

  choose(chosen: readonly { id: number }[]) {
    for (const activity of this.reminder.activities)
      activity.active = chosen.some(({ id }) => id === activity.id)
  }

  async save() {
    if (!this.canSave || this.isSaving) return
    this.isSaving = true
    try {
      await (this.reminder.id === null ? this.create() : this.update(this.reminder.id))
    } catch {
      // The member has been told, and can try again.
    }
    this.isSaving = false
  }

  private async create() {
    await this.calming.createReminder(this.toSend())
    this.drafts.drop(this.place)
    if (!this.state.params.fromWizard) return this.goToList()
    this.drafts.drop('calmingWizard')
    this.calming.markWizardActivityCompleted()
    const { notificationId, notificationTime } = this.reminder
    await wizardCompletedModal.open(notificationId === null ? undefined : notificationTime)
    this.calming.exitWizard()
  }

  private async update(id: number) {
    const changes = changesOf(JSON.parse(this.before) as CalmingReminder, this.reminder)
    const { userId } = this.toSend()
    await this.calming.updateReminder(id, { ...changes, userId })
    this.goToList()
  }

  private goToList() {
    if (!this.calming.backToMainState()) void this.calming.goToCalmingStrategies({ replace: true })
  }

  private toSend() {
    const { userId } = service(AccountService).getAccountUser()
    const { id } = this.reminder
    this.reminder.userId = userId
    for (const activity of this.reminder.activities) {
      activity.userId = userId
      if (id !== null) activity.reminderId = id
      activity.calmingActivityId ??= activity.id
    }
    return this.reminder
  }

  /** Those of the reminder, or all that are offered. */
  private activities(): CalmingActivity[] {
    if (this.reminder.activities.length === 0)
      this.reminder.activities = this.calming
        .getActivities()
        .map((activity) => ({ ...activity, active: false }))
    return this.reminder.activities
  }
}
