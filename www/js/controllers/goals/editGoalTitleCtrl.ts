import type { StateParams } from '../../app.routes.ts'
import { GoalsService } from '../../clientservices/goals/goalsService.ts'
import { NavigationService } from '../../clientservices/shell/navigationService.ts'
import { service } from '../../foundation/reactive.ts'
import { ScreenCtrl } from '../../foundation/screenCtrl.ts'
import { goalTitleError } from './goalTitle.ts'

export class EditGoalTitleCtrl extends ScreenCtrl<StateParams['app.goals-edit-goal-title']> {
  private readonly goals = service(GoalsService)
  private readonly navigation = service(NavigationService)
  private readonly goal = this.state.params.selectedGoal
  title = this.goal?.title ?? ''
  private saving = false

  override entered() {
    // Opened by its address alone.
    if (!this.goal) void this.navigation.navigate('app.goals', {}, { replace: true })
  }

  get error() {
    return goalTitleError(this.title, !!this.goal)
  }

  get canBeSaved() {
    return !this.error && this.title !== this.goal?.title && !this.saving
  }

  async updateGoalTitle() {
    if (!this.goal || !this.canBeSaved) return
    this.saving = true
    const isSaved = await this.goals.updateGoal(this.goal.id!, this.title, 'green')
    this.saving = false
    if (!isSaved || this.hasEnded) return
    this.goals.setActiveGoal(this.goal.id!)
    this.navigation.goBack()
  }
}
