import AssessmentResultsModal from '../../../views/assessments/assessment-results-modal.vue'
import { modal } from '../../overlays/modal.ts'
import { AssessmentResultsModalCtrl } from './assessmentResultsModalCtrl.ts'

export const assessmentResults = modal(AssessmentResultsModal, AssessmentResultsModalCtrl)
