/*
 * Declares a modal that neither backdrop nor back button closes; its controller is imported on
 * demand.
 */
import { createModal } from '../../overlays/createModal.ts'

export const activityIntroModal = createModal({
  modalId: 'ActivityIntroModal',
  frame: 'box',
  backdropClickToClose: false,
  hardwareBackButtonClose: false,
  load: async () => (await import('../../controllers/shell/modals.ts')).activityIntro,
})
