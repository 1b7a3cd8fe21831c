import AddGoalPage from '../../../views/goals/add-goal-page.vue'
import AnxietyWizardIntro from '../../../views/goals/anxiety-wizard-intro.vue'
import EditGoalTitle from '../../../views/goals/edit-goal-title.vue'
import GoalStepsPage from '../../../views/goals/goal-steps-page.vue'
import GoalsMainPage from '../../../views/goals/goals-main-page.vue'
import type { Screens } from '../../app.routes.ts'
import { screen } from '../../router/screen.ts'
import { AddGoalPageCtrl } from './addGoalPageCtrl.ts'
import { EditGoalTitleCtrl } from './editGoalTitleCtrl.ts'
import { GoalsAnxietyWizardCtrl } from './goalsAnxietyWizardCtrl.ts'
import { GoalsMainPageCtrl } from './goalsMainPageCtrl.ts'
import { GoalStepsPageCtrl } from './goalStepsPageCtrl.ts'

export const screens = {
  'app.goals': screen(GoalsMainPage, GoalsMainPageCtrl),
  'app.goals-addgoal': screen(AddGoalPage, AddGoalPageCtrl),
  'app.goals-add-your-own-goal': screen(AddGoalPage, AddGoalPageCtrl),
  'app.goals-steps': screen(GoalStepsPage, GoalStepsPageCtrl),
  'app.goals-edit-goal-title': screen(EditGoalTitle, EditGoalTitleCtrl),
  'app.goals-anxiety-wizard': screen(AnxietyWizardIntro, GoalsAnxietyWizardCtrl),
} satisfies Screens
