import type { StateParams } from '../../app.routes.ts'
import { AnalyticsService } from '../../clientservices/core/analyticsService.ts'
import { GeneralService } from '../../clientservices/core/generalService.ts'
import { requireNetwork } from '../../clientservices/core/requireNetwork.ts'
import { allSteps, hasId, isStepOf, type GoalId, type SubGoal } from '../../clientservices/goals/goal.ts'
import { GoalsService } from '../../clientservices/goals/goalsService.ts'
import { subGoalCreateModal } from '../../clientservices/goals/modals.ts'
import { inStepOrder, isHomework, isRated, nextStepToRate } from '../../clientservices/goals/steps.ts'
import { BottomSheetDialog } from '../../clientservices/shell/bottomSheetDialog.ts'
import { CompleteModalService } from '../../clientservices/shell/completeModalService.ts'
import { NavigationService } from '../../clientservices/shell/navigationService.ts'
import { OverlayService } from '../../clientservices/shell/overlayService.ts'
import { BACK_PRIORITY } from '../../foundation/backButton.ts'
import { service } from '../../foundation/reactive.ts'
import { ScreenCtrl, type ScreenState } from '../../foundation/screenCtrl.ts'
import { menu } from '../../overlays/menu.ts'
import { t, type TextKey } from '../../texts.ts'
import { NewGoal } from './newGoal.ts'
import type { StepDraft } from './subGoalEditorCtrl.ts'

type Params = StateParams['app.goals-steps']

/** The steps of a goal: to plan, rate, change and delete. Of a new goal, the first ones. */
export class GoalStepsPageCtrl extends ScreenCtrl<Params> {
  private readonly analytics = service(AnalyticsService)
  private readonly general = service(GeneralService)
  private readonly goals = service(GoalsService)
  private readonly navigation = service(NavigationService)
  private readonly overlays = service(OverlayService)
  private readonly selectedGoal = this.state.params.selectedGoal
  private readonly goalId = this.selectedGoal?.id ?? ''
  private readonly goal = this.derived(() => this.goals.getGoal(this.goalId))
  readonly newGoal = this.state.params.selectedGoalName
    ? new NewGoal(this.state.params.selectedGoalName)
    : undefined

  /** Of a goal that is just being deleted, the last one. */
  readonly title = this.derived(() => (this.newGoal ?? this.goal ?? this.selectedGoal)?.title ?? '')
  readonly subGoals = this.derived(() => {
    const { goal, newGoal } = this
    const steps = allSteps(this.goals.getAccountSubGoals())
    return inStepOrder(newGoal?.subGoals ?? steps.filter((step) => goal && isStepOf(step, goal)))
  })

  /** Steps can be deleted and changed, not rated. */
  listEdit = false
  subGoalListItems = this.getSubGoalListItems()
  isRating = false
  isSavingRating = false
  private ratedId: GoalId | undefined = undefined
  /** The one that the rating form is open for, or the next one. */
  readonly stepToRate = this.derived(() => {
    if (this.newGoal) return undefined
    return this.subGoals.find((step) => hasId(step, this.ratedId)) ?? nextStepToRate(this.subGoals)
  })

  constructor(state: ScreenState<Params>) {
    super(state)
    this.watch(
      // Only when it reads differently: a list that is replaced hides its delete button.
      () => JSON.stringify(this.getSubGoalListItems()),
      () => (this.subGoalListItems = this.getSubGoalListItems()),
    )
    // Deleted on another phone: the form must not turn into that of another step.
    this.watch(
      () => this.isRating && !this.subGoals.some((step) => hasId(step, this.ratedId)),
      (isGone) => isGone && this.closeRating(),
    )
    this.onBackButton(BACK_PRIORITY.tools, () => this.goBack())
  }

  override entered() {
    // Opened by its address alone.
    if (!this.newGoal && !this.goal) return void this.navigation.navigate('app.goals', {}, { replace: true })
    const handedOver = this.state.params.selectedSubGoal
    if (!handedOver || !this.goals.isConsumableSubGoalSet()) return
    this.goals.consumeSubGoal()
    this.onStepTapped(this.subGoals.find((step) => hasId(step, handedOver)))
  }

  onStepTapped(step?: SubGoal) {
    if (!step || this.newGoal) return
    if (isRated(step)) void this.recreateCompletedChallenge(step)
    else if (isHomework(step)) void this.writeStep(step)
    else this.openRating(step)
  }

  onSubgoalEdited(id: GoalId) {
    const step = this.subGoals.find((other) => hasId(other, id))!
    void (isRated(step) ? this.recreateCompletedChallenge(step) : this.writeStep(step))
  }

  /** A new step, or a change of the given one. */
  async writeStep(step?: SubGoal) {
    if (!step && this.listEdit) return
    const written = await subGoalCreateModal.open({ goal: this.title, step }).catch(() => undefined)
    if (!written) return
    if (this.newGoal) this.newGoal.addStep(written)
    else if (step) this.changeStep(step, written)
    else this.addStep(written)
  }

  openRating(step?: SubGoal) {
    // The one that stays when the server has the step.
    this.ratedId = step?.localId ?? step?.id
    this.isRating = true
  }

  closeRating() {
    this.isRating = this.isSavingRating = false
    this.ratedId = undefined
  }

  async onSubGoalRated(step: SubGoal, actualDifficulty: number) {
    this.ratedId = step.id
    this.isSavingRating = true
    this.goals.setActiveGoal(this.goalId)
    const isSaved = await this.goals.achieveSubGoal(step.id!, actualDifficulty)
    // The form may be open for another step by now.
    const isOpen = hasId(step, this.ratedId)
    if (isOpen) this.isSavingRating = false
    if (!isSaved) return
    if (isOpen) this.closeRating()
    if (!this.isRating)
      await service(CompleteModalService).openBriefly('VICTORY', t('RATED_SUBGOAL_MODAL_TEXT'))
    this.goals.recordStepAchieved()
  }

  toggleEdit() {
    this.listEdit = !this.listEdit
  }

  onSubGoalsDeleted(id: GoalId) {
    // The list has taken it out already.
    if (!requireNetwork('GOALS_ARCHIVE_SUBGOAL_OFFLINE_PROMPT'))
      return void (this.subGoalListItems = this.getSubGoalListItems())
    void this.goals.archiveSubGoal(id)
    this.noteWork('archiveSubGoalConfirm')
  }

  showGoalOptions() {
    service(BottomSheetDialog).show(
      menu([
        { text: t('EDIT_GOAL_TITLE_MENU'), icon: 'edit', run: () => this.goToEditGoalTitle() },
        { text: t('DELETE_GOAL'), icon: 'trash', isDeletion: true, run: () => this.archiveGoal() },
      ]),
    )
  }

  async createGoal() {
    if (!(await this.newGoal!.save()) || this.hasEnded) return
    if (this.state.params.origin === 'add-goal-anxiety-wizard') {
      this.goals.completeAnxietyWizard()
      // To the day of the journey from which it was opened.
      if (this.navigation.backToState('app.goals-anxiety-wizard', 1, true)) return
    }
    this.goToGoals()
  }

  goBack() {
    if (this.isRating) this.closeRating()
    else if (this.newGoal?.subGoals.length) void this.leaveUnsaved()
    else this.navigation.goBack()
  }

  private async leaveUnsaved() {
    const isSure = await this.ask('LEAVE_ADD_SUBGOALS_PAGE_CONFIRM', 'LEAVE_ADD_SUBGOALS_PAGE_CONFIRM_BTN')
    if (!isSure) return
    this.newGoal!.giveUp()
    this.navigation.goBack()
  }

  private goToEditGoalTitle() {
    const params = { origin: 'goals-page', selectedGoal: this.goal }
    void this.navigation.navigate('app.goals-edit-goal-title', params)
  }

  private async archiveGoal() {
    if (!requireNetwork('DELETE_GOAL_OFFLINE_PROMPT')) return
    if (this.goals.getAccountGoals().length < 2)
      return void this.overlays.modalPopup.alert({ template: t('DELETE_GOAL_ALERT') }).catch(() => {})
    if (!(await this.ask('DELETE_GOAL_CONFIRMATION_TEXT', 'DELETE_GOAL_CONFIRMATION_BTN'))) return
    const deleting = this.goals.archiveGoal(this.goalId)
    if (await this.overlays.loading.showForPromise(deleting)) this.goToGoals()
  }

  private goToGoals() {
    if (!this.navigation.backToState('app.goals'))
      void this.navigation.navigate('app.goals', {}, { replace: true, direction: 'back' })
  }

  private ask(text: TextKey, confirmKey: TextKey) {
    const question = { template: t(text), confirmText: t(confirmKey), isDeletion: true }
    return this.overlays.modalPopup.ask(question)
  }

  private addStep({ title, difficulty }: StepDraft) {
    void this.goals.addSubGoal(this.goalId, title, this.general.getTodayString(), difficulty)
    this.noteWork('addSubGoal')
  }

  private changeStep({ id }: SubGoal, { title, difficulty }: StepDraft) {
    void this.goals.updateSubGoal(id!, title, difficulty)
    this.noteWork('updateSubGoal')
  }

  /** Plans for today what is done already: the rated step stays as it is. */
  private async recreateCompletedChallenge(step: SubGoal) {
    const question = { title: t('READD_SUB_GOAL'), confirmText: t('YES') }
    if (await this.overlays.modalPopup.ask(question)) this.addStep(step)
  }

  /** The goal that the member works on is the active one. */
  private noteWork(event: string) {
    this.goals.setActiveGoal(this.goalId)
    this.analytics.eventTrack(event, { category: 'goals' })
  }

  private getSubGoalListItems() {
    return this.subGoals.map((step) => ({
      // The one that stays when the server has the step.
      id: step.localId ?? step.id!,
      name: step.title,
      canDelete: true,
      accessibilityText: isRated(step)
        ? ('GOALS_TAP_TO_RE_ADD_THE_CHALLENGE' as const)
        : ('GOALS_TAP_TO_EDIT_THE_CHALLENGE' as const),
    }))
  }
}
