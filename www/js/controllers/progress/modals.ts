import ExportModal from '../../../views/progress/export.modal.vue'
import { modal } from '../../overlays/modal.ts'
import { ExportModalCtrl } from './exportModalCtrl.ts'

export const exportHistory = modal(ExportModal, ExportModalCtrl)
