import CompleteModal from '../../../views/shared/complete.modal.vue'
import { modal } from '../../overlays/modal.ts'
import { CompleteModalCtrl } from './completeModalCtrl.ts'

export const completeModal = modal(CompleteModal, CompleteModalCtrl)
