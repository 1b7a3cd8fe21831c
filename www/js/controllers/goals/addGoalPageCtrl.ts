import { Drafts } from '../../clientservices/core/drafts.ts'
import { getNuxGoals } from '../../clientservices/goals/nuxGoals.ts'
import { NavigationService } from '../../clientservices/shell/navigationService.ts'
import { service } from '../../foundation/reactive.ts'
import { ScreenCtrl, type ScreenState } from '../../foundation/screenCtrl.ts'
import { generateGUID } from '../../helpers/texts.ts'
import type { TextKey } from '../../texts.ts'
import { goalTitleError } from './goalTitle.ts'

/** A goal to choose from the suggested ones, or one in the member's own words. Its first steps come next. */
export class AddGoalPageCtrl extends ScreenCtrl {
  private readonly drafts = service(Drafts)
  private readonly navigation = service(NavigationService)
  private readonly isInWizard = this.state.params.origin === 'add-goal-anxiety-wizard'
  readonly isCustom = this.state.name === 'app.goals-add-your-own-goal'
  readonly nuxGoals = getNuxGoals()
  readonly title: TextKey = this.isCustom ? 'CREATE_A_GOAL' : 'ADD_GOAL'
  readonly description: TextKey = this.describe()
  goal = { title: this.drafts.get('newGoal')?.title ?? '' }

  constructor(state: ScreenState) {
    super(state)
    this.watch(
      () => this.goal.title,
      (title) => this.keepDraft(title),
    )
  }

  get error() {
    return goalTitleError(this.goal.title)
  }

  get isValid() {
    return this.goal.title !== '' && !this.error
  }

  /** With the key of a suggested goal, or the member's own title. */
  goToStepsPage(selectedGoalName = this.goal.title) {
    const origin = this.isInWizard ? 'add-goal-anxiety-wizard' : 'add-goal'
    void this.navigation.navigate('app.goals-steps', { origin, selectedGoalName })
  }

  goToCustomGoal() {
    void this.navigation.navigate('app.goals-add-your-own-goal', { origin: 'add-goal-pre-def' })
  }

  /** From the first letter on. The steps that it has already stay with it under another name. */
  private keepDraft(title: string) {
    const { id, subGoals } = this.drafts.get('newGoal') ?? { id: generateGUID(), subGoals: [] }
    if (title || subGoals.length > 0) this.drafts.keep('newGoal', { id, title, subGoals })
    else this.drafts.drop('newGoal')
  }

  private describe(): TextKey {
    if (!this.isCustom) return 'ADD_GOAL_DESCRIPTION'
    return this.isInWizard ? 'CREATE_A_GOAL_DESCRIPTION_ANXIETY' : 'CREATE_A_GOAL_DESCRIPTION'
  }
}
