import { createModal } from '../../overlays/createModal.ts'

export const assessmentResultsModal = createModal({
  modalId: 'AssessmentResultsModal',
  ignoreStatusBar: true,
  load: async () => (await import('../../controllers/assessments/modals.ts')).assessmentResults,
})
