import { AnalyticsService } from '../../clientservices/core/analyticsService.ts'
import { Drafts } from '../../clientservices/core/drafts.ts'
import { GeneralService } from '../../clientservices/core/generalService.ts'
import type { SubGoal } from '../../clientservices/goals/goal.ts'
import { GoalsService } from '../../clientservices/goals/goalsService.ts'
import { getNuxGoals, type NuxGoalKey } from '../../clientservices/goals/nuxGoals.ts'
import { CompleteModalService } from '../../clientservices/shell/completeModalService.ts'
import { OverlayService } from '../../clientservices/shell/overlayService.ts'
import { exploreTabIcon } from '../../helpers/exploreTabIcon.ts'
import { Reactive, service } from '../../foundation/reactive.ts'
import { generateGUID } from '../../helpers/texts.ts'
import { t } from '../../texts.ts'
import type { StepDraft } from './subGoalEditorCtrl.ts'

declare module '../../clientservices/core/drafts.ts' {
  interface DraftForms {
    /** In the member's own words. */
    newGoal: GoalDraft
    suggestedGoal: GoalDraft
  }
}

interface GoalDraft {
  id: string
  title: string
  subGoals: SubGoal[]
}

/** A goal that the member is about to add, with its first steps. */
export class NewGoal extends Reactive {
  private readonly analytics = service(AnalyticsService)
  private readonly drafts = service(Drafts)
  private readonly completion = service(CompleteModalService)
  private readonly general = service(GeneralService)
  private readonly goals = service(GoalsService)
  private readonly overlays = service(OverlayService)
  readonly title: string
  private readonly place: 'newGoal' | 'suggestedGoal'
  subGoals: SubGoal[] = []
  private id: string = generateGUID()
  private isSaving = false

  /** The key of a suggested goal, or the member's own words. */
  constructor(name: string) {
    super()
    const isSuggested = getNuxGoals().includes(name as NuxGoalKey)
    this.title = isSuggested ? t(name as NuxGoalKey) : name
    this.place = isSuggested ? 'suggestedGoal' : 'newGoal'
    const draft = this.drafts.get(this.place)
    if (draft?.title !== this.title) return
    this.id = draft.id
    this.subGoals = [...draft.subGoals]
  }

  addStep(draft: StepDraft) {
    const day = this.general.getTodayString()
    this.subGoals.push({ ...draft, id: generateGUID(), goalId: this.id, day, createdAt: 0 })
    this.keepDraft()
  }

  private keepDraft() {
    const { id, title, subGoals } = this
    this.drafts.keep(this.place, { id, title, subGoals })
  }

  giveUp() {
    this.drafts.drop(this.place)
  }

  /** Answers whether the goal is saved, once the member has seen it. Not saved, it can be tried again. */
  async save() {
    if (this.isSaving) return false
    this.isSaving = true
    const adding = this.goals.addGoal(this.title, 'green', this.id)
    // At once: they wait for their goal in the queue, also when the app ends now.
    for (const { title, day, difficulty } of this.subGoals)
      void this.goals.addSubGoal(this.id, title, String(day), difficulty)
    // The queue keeps it now.
    this.drafts.drop(this.place)
    const goalId = await this.overlays.loading.showForPromise(adding)
    if (goalId === undefined) {
      this.isSaving = false
      this.keepDraft()
      return false
    }
    // Whoever is thanked may end the app at once.
    await this.drafts.store()
    this.goals.setActiveGoal(goalId)
    this.analytics.eventTrack('addGoal', { category: 'goals' })
    const text = `<p class="for-screen-readers">${t('ADD_GOAL_COMPLETE_MODAL_BODY_ARIA')}</p>
      <p aria-hidden="true">${t('ADD_GOAL_COMPLETE_MODAL_BODY', { exploreTabIcon })}</p>`
    // However it is closed.
    await this.completion.open('YOUR_GOAL_HAS_BEEN_ADDED', text, 'OK_GOT_IT_BTN').catch(() => {})
    return true
  }
}
