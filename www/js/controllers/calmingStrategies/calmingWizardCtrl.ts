import { AccountService } from '../../clientservices/account/accountService.ts'
import type { CalmingActivity } from '../../clientservices/calmingStrategies/calmingReminder.ts'
import { CalmingService } from '../../clientservices/calmingStrategies/calmingService.ts'
import { wizardCompletedModal } from '../../clientservices/calmingStrategies/modals.ts'
import { Drafts } from '../../clientservices/core/drafts.ts'
import { NavigationService } from '../../clientservices/shell/navigationService.ts'
import { BACK_PRIORITY } from '../../foundation/backButton.ts'
import { service } from '../../foundation/reactive.ts'
import { ScreenCtrl, type ScreenState } from '../../foundation/screenCtrl.ts'

declare module '../../clientservices/core/drafts.ts' {
  interface DraftForms {
    calmingWizard: { step: number; chosen: number[]; localId?: string }
  }
}

/** Asks of one thing after the other whether it calms the member, and offers to remind them. */
export class CalmingWizardCtrl extends ScreenCtrl {
  private readonly calming = service(CalmingService)
  private readonly drafts = service(Drafts)
  readonly activities: CalmingActivity[]
  step: number
  /** Of the one reminder that it makes, however often that is sent. */
  private readonly localId: string

  constructor(state: ScreenState) {
    super(state)
    const { step = 0, chosen = [], localId } = this.drafts.get('calmingWizard') ?? {}
    this.localId = localId ?? crypto.randomUUID()
    this.activities = this.calming.getActivities().map((activity) => ({
      ...activity,
      calmingActivityId: activity.id,
      active: chosen.includes(activity.id),
    }))
    this.step = Math.min(step, this.totalSteps - 1)
    this.onBackButton(
      BACK_PRIORITY.tools,
      () => this.goBack(),
      () => this.step > 0,
    )
  }

  /** Before and after the activities: what the tool is for, why it helps, and the reminder. */
  get totalSteps() {
    return this.activities.length + 3
  }

  get activity(): CalmingActivity | undefined {
    return this.activities[this.step - 1]
  }

  get kind() {
    if (this.step === 0) return 'intro'
    if (this.activity) return 'activity'
    return this.step === this.totalSteps - 1 ? 'reminder' : 'loop'
  }

  next() {
    this.goTo(this.step + 1)
  }

  goBack() {
    if (this.step > 0) this.goTo(this.step - 1)
    else service(NavigationService).goBack()
  }

  answer(helps: boolean) {
    this.activity!.active = helps
    this.next()
  }

  /** There is nothing to remind of when nothing was chosen. */
  async endLoop() {
    if (this.activities.some(({ active }) => active)) this.next()
    else await this.finish(false)
  }

  setReminder() {
    void this.calming.goToReminderCreate(this.reminder(), true)
  }

  /** Without a reminder for now. */
  async finish(isCelebrated: boolean) {
    const created = await this.calming.createReminder(this.reminder(), false).catch(() => undefined)
    if (created) {
      this.calming.markWizardActivityCompleted()
      if (isCelebrated) await wizardCompletedModal.open()
      this.goTo(0)
    }
    // A late reply takes nobody away from where they are by now.
    if (!this.hasEnded) this.calming.exitWizard()
  }

  private goTo(step: number) {
    this.step = step
    const chosen = this.activities.filter(({ active }) => active).map(({ id }) => id)
    if (step > 0) this.drafts.keep('calmingWizard', { step, chosen, localId: this.localId })
    else this.drafts.drop('calmingWizard')
  }

  private reminder() {
    const { userId } = service(AccountService).getAccountUser()
    const activities = this.activities.map((activity) => ({ ...activity, userId }))
    return { ...this.calming.getDefaultReminder(1), localId: this.localId, userId, activities }
  }
}
