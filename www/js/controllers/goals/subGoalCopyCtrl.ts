import { AnalyticsService } from '../../clientservices/core/analyticsService.ts'
import { GeneralService } from '../../clientservices/core/generalService.ts'
import type { AccountGoal } from '../../clientservices/goals/goal.ts'
import { GoalsService } from '../../clientservices/goals/goalsService.ts'
import { getNuxGoals } from '../../clientservices/goals/nuxGoals.ts'
import type { ModalInstance } from '../../foundation/modalCtrl.ts'
import { service } from '../../foundation/reactive.ts'
import { t } from '../../texts.ts'
import { SubGoalEditorCtrl } from './subGoalEditorCtrl.ts'

interface SharedStep {
  title: string
}

/** A step that somebody has shared, for one of the member's goals. */
export class SubGoalCopyCtrl extends SubGoalEditorCtrl<SharedStep, void> {
  private readonly analytics = service(AnalyticsService)
  private readonly general = service(GeneralService)
  private readonly goalsService = service(GoalsService)
  readonly heading = 'ADD_A_STEP'
  override readonly goals: readonly Pick<AccountGoal, 'id' | 'title'>[]

  constructor(modalInstance: ModalInstance<SharedStep, void>) {
    // That it is copied is change enough.
    super(modalInstance, modalInstance.data)
    const own = this.goalsService.getAccountGoals()
    // Without a goal, the member chooses a suggested one, which is made with the step.
    this.goals = own.length > 0 ? own : getNuxGoals().map((key) => ({ title: t(key) }))
  }

  async done() {
    if (!this.canBeDone) return
    this.isBusy = true
    this.analytics.eventTrack('addSubGoal', { category: 'groups' })
    const { id, title } = this.goals[this.goalOptionOrdinal]!
    const goalId = id ?? (await this.goalsService.addGoal(title, 'green'))
    const today = this.general.getTodayString()
    const isSaved =
      goalId !== undefined && (await this.goalsService.addSubGoal(goalId, this.title, today, this.difficulty))
    this.modalInstance.close()
    if (isSaved) this.general.showToast(t('CHALLENGE_STEP_HAS_BEEN_ADDED'), true)
  }
}
