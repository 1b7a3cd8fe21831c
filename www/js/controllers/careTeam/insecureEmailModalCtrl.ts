import { AccountService } from '../../clientservices/account/accountService.ts'
import { broadcast } from '../../foundation/events.ts'
import { ModalCtrl, type ModalInstance } from '../../foundation/modalCtrl.ts'
import { service } from '../../foundation/reactive.ts'
import { PhiPreferences } from './phiPreferences.ts'

interface Data {
  /** Who will write. Empty: somebody. */
  connectionName: string
  /** Something follows. */
  showContinueButton: boolean
}

/** Asks what e-mails and pushes may say about the member's health. */
export class InsecureEmailModalCtrl extends ModalCtrl<Data> {
  readonly choices = new PhiPreferences()
  readonly connectionName = this.modalInstance.data.connectionName
  readonly showContinueButton = this.modalInstance.data.showContinueButton

  constructor(instance: ModalInstance<Data>) {
    super(instance)
    this.onEnd(() => {
      if (service(AccountService).isLoggedIn()) broadcast('event:closedInsecureEmailModal')
    })
  }

  closeInsecureEmailModal() {
    this.modalInstance.close()
  }
}
