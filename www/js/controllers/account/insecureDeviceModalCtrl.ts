import { Environment } from '../../clientservices/core/environmentService.ts'
import { ModalCtrl } from '../../foundation/modalCtrl.ts'
import { service } from '../../foundation/reactive.ts'

/** Tells the member that this account needs a phone with a secure lock screen. */
export class InsecureDeviceModalCtrl extends ModalCtrl {
  readonly isAndroid = service(Environment).isAndroid()

  close() {
    this.modalInstance.close()
  }
}
