import AlertModal from '../../../views/shared/alert.modal.vue'
import ConfirmModal from '../../../views/shared/confirm.modal.vue'
import { modal } from '../../overlays/modal.ts'
import { AlertModalCtrl } from './alertModalCtrl.ts'
import { ConfirmModalCtrl } from './confirmModalCtrl.ts'

export const alertModal = modal(AlertModal, AlertModalCtrl)
export const confirmModal = modal(ConfirmModal, ConfirmModalCtrl)
