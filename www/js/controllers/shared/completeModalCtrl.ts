import { ModalCtrl } from '../../foundation/modalCtrl.ts'
import type { TextKey } from '../../texts.ts'

export interface CompleteData {
  title: TextKey
  subtitle?: TextKey
  /** Markup of texts of our own. Values from members or the server are escaped before they go in. */
  modalText?: string
  /** Without it there is no button, and who opened the modal dismisses it. */
  confirmText?: TextKey
}

export class CompleteModalCtrl extends ModalCtrl<CompleteData> {
  readonly title = this.modalInstance.data.title
  readonly subtitle = this.modalInstance.data.subtitle
  readonly modalText = this.modalInstance.data.modalText
  readonly confirmText = this.modalInstance.data.confirmText

  close() {
    this.modalInstance.close()
  }
}
