import { ModalCtrl } from '../../foundation/modalCtrl.ts'

export interface AlertData {
  title: string
  /** Markup below the title. */
  template?: string
  confirmText: string
}

export class AlertModalCtrl extends ModalCtrl<AlertData> {
  readonly title = this.modalInstance.data.title
  readonly template = this.modalInstance.data.template
  readonly confirmText = this.modalInstance.data.confirmText

  close() {
    this.modalInstance.close()
  }
}
