import GoalMotivation from '../../../views/goals/goals.motivation.modal.vue'
import SubGoalEditor from '../../../views/goals/goals.subGoal.modal.vue'
import { modal } from '../../overlays/modal.ts'
import { GoalMotivationCtrl } from './goalMotivationCtrl.ts'
import { SubGoalCopyCtrl } from './subGoalCopyCtrl.ts'
import { SubGoalCreateCtrl } from './subGoalCreateCtrl.ts'

export const subGoalCreate = modal(SubGoalEditor, SubGoalCreateCtrl)
export const subGoalCopy = modal(SubGoalEditor, SubGoalCopyCtrl)
export const goalMotivation = modal(GoalMotivation, GoalMotivationCtrl)
