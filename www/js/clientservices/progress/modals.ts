import { createModal } from '../../overlays/createModal.ts'

export const exportModal = createModal({
  modalId: 'ExportModal',
  ignoreStatusBar: true,
  load: async () => (await import('../../controllers/progress/modals.ts')).exportHistory,
})
