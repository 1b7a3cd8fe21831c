import { createModal } from '../../overlays/createModal.ts'

const load = () => import('../../controllers/paths/modals.ts')

export const pathDayCompleteModal = createModal({
  modalId: 'PathDayCompleteModal',
  frame: 'box',
  backdropClickToClose: false,
  load: async () => (await load()).pathDayComplete,
})

/**
 * The cards of an activity that consists of nothing else, all of them plain ones. Completes it after the last one,
 * and celebrates the day when it is done with it.
 */
export const pathInfoCardModal = createModal({
  modalId: 'PathInfoCard',
  hardwareBackButtonClose: false,
  load: async () => (await load()).defaultInfoCards,
})

/** The cards before a video or another tool. Fulfilled when the member goes on to that, rejects when they do not. */
export const activityInfoCardModal = createModal({
  modalId: 'activityInfoCardModal',
  load: async () => (await load()).activityInfoCards,
})

/** An activity to listen to, on cards. Answers whether it was completed: its day may be done with it. */
export const audioActivityModal = createModal({
  modalId: 'audioActivityModal',
  load: async () => (await load()).audioActivity,
})

/** What a lesson says, by the id of its activity. Fulfilled when the member has completed it here. */
export const lessonModal = createModal({
  modalId: 'lessonModal',
  load: async () => (await load()).lesson,
})

/** Open these two through `AnxietySmartGoalService`. */
export const defineSmartGoalModal = createModal({
  modalId: 'anxietyDefineSmartGoalModal',
  load: async () => (await load()).defineSmartGoal,
})

export const reflectSmartGoalModal = createModal({
  modalId: 'anxietyReflectSmartGoalModal',
  load: async () => (await load()).reflectSmartGoal,
})
