import { Environment } from '../../clientservices/core/environmentService.ts'
import { ModalCtrl } from '../../foundation/modalCtrl.ts'
import { service } from '../../foundation/reactive.ts'
import { onPhone } from '../../platform/phone.ts'

/** Tells the member that health information needs a phone with a secure lock screen. No browser has one. */
export class InsecureDeviceModalCtrl extends ModalCtrl {
  readonly isOnPhone = onPhone
  readonly isAndroid = service(Environment).isAndroid()

  close() {
    this.modalInstance.close()
  }
}
