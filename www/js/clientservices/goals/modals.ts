import { createModal } from '../../overlays/createModal.ts'

const load = () => import('../../controllers/goals/modals.ts')

/** Lets the member write a step, or change one. Answers what they have written. */
export const subGoalCreateModal = createModal({
  modalId: 'SubGoalCreateModal',
  load: async () => (await load()).subGoalCreate,
})

/** Makes a step that somebody has shared one of the member's own. */
export const subGoalCopyModal = createModal({
  modalId: 'GoalModal',
  load: async () => (await load()).subGoalCopy,
})

/** Asks why the goal matters, and puts the answer on the hope board. */
export const goalMotivationModal = createModal({
  modalId: 'GoalsMotivationModal',
  load: async () => (await load()).goalMotivation,
})
