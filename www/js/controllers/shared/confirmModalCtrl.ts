import { ModalCtrl } from '../../foundation/modalCtrl.ts'
import type { AlertData } from './alertModalCtrl.ts'

export interface ConfirmData extends AlertData {
  cancelText: string
  /** The action is shown in red. Its text names what is deleted. */
  isDeletion?: boolean
}

export class ConfirmModalCtrl extends ModalCtrl<ConfirmData> {
  readonly title = this.modalInstance.data.title
  readonly template = this.modalInstance.data.template
  readonly confirmText = this.modalInstance.data.confirmText
  readonly cancelText = this.modalInstance.data.cancelText
  readonly isDeletion = this.modalInstance.data.isDeletion

  close() {
    this.modalInstance.close()
  }

  dismiss() {
    this.modalInstance.dismiss()
  }
}
