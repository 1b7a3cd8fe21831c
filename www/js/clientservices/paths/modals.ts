import { createModal } from '../../overlays/createModal.ts'

const load = () => import('../../controllers/paths/modals.ts')

export const pathDayCompleteModal = createModal({
  modalId: 'PathDayCompleteModal',
  frame: 'box',
  backdropClickToClose: false,
  load: async () => (await load()).pathDayComplete,
})
