import { createModal } from '../../overlays/createModal.ts'

const load = () => import('../../controllers/sessions/modals.ts')

/** The times at which the group session of a journey's day is offered. Answers the one that the member has taken. */
export const groupSessionSignupModal = createModal({
  modalId: 'GroupSessionSignupModal',
  ignoreStatusBar: true,
  load: async () => (await load()).signup,
})

/** A group session that the member has signed up for, and the way out of it. */
export const groupSessionEditModal = createModal({
  modalId: 'GroupSessionEditModal',
  ignoreStatusBar: true,
  load: async () => (await load()).edit,
})
