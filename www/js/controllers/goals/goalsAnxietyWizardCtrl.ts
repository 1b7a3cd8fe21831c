import { NavigationService } from '../../clientservices/shell/navigationService.ts'
import { service } from '../../foundation/reactive.ts'
import { ScreenCtrl } from '../../foundation/screenCtrl.ts'

/** Leads from a journey to a goal of the member's own. */
export class GoalsAnxietyWizardCtrl extends ScreenCtrl {
  goToAddGoal() {
    const params = { origin: 'add-goal-anxiety-wizard' }
    void service(NavigationService).navigate('app.goals-add-your-own-goal', params)
  }
}
