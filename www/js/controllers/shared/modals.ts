import AlertModal from '../../../views/modals/alert.modal.vue'
import CompleteModal from '../../../views/modals/complete.modal.vue'
import ConfirmModal from '../../../views/modals/confirm.modal.vue'
import { modal } from '../../overlays/modal.ts'
import { AlertModalCtrl } from './alertModalCtrl.ts'
import { CompleteModalCtrl } from './completeModalCtrl.ts'
import { ConfirmModalCtrl } from './confirmModalCtrl.ts'

export const alertModal = modal(AlertModal, AlertModalCtrl)
export const completeModal = modal(CompleteModal, CompleteModalCtrl)
export const confirmModal = modal(ConfirmModal, ConfirmModalCtrl)
