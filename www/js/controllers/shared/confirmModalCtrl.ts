import { ModalCtrl } from '../../foundation/modalCtrl.ts'
import type { AlertData } from './alertModalCtrl.ts'

export interface ConfirmData extends AlertData {
  cancelText: string
}

export class ConfirmModalCtrl extends ModalCtrl<ConfirmData> {
  readonly title = this.modalInstance.data.title
  readonly template = this.modalInstance.data.template
  readonly confirmText = this.modalInstance.data.confirmText
  readonly cancelText = this.modalInstance.data.cancelText

  close() {
    this.modalInstance.close()
  }

  dismiss() {
    this.modalInstance.dismiss()
  }
}
