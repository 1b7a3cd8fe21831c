import { AccountService } from '../../clientservices/account/accountService.ts'
import { PreferencesService } from '../../clientservices/account/preferencesService.ts'
import { broadcast } from '../../foundation/events.ts'
import { ModalCtrl, type ModalInstance } from '../../foundation/modalCtrl.ts'
import { service } from '../../foundation/reactive.ts'

interface Data {
  /** Who will write. Empty: somebody. */
  connectionName: string
  /** Something follows. */
  showContinueButton: boolean
}

/** What e-mails and pushes may say about the member's health. Each choice is saved at once. */
export class InsecureEmailModalCtrl extends ModalCtrl<Data> {
  private readonly preferences = service(PreferencesService)
  readonly connectionName = this.modalInstance.data.connectionName
  readonly showContinueButton = this.modalInstance.data.showContinueButton

  constructor(instance: ModalInstance<Data>) {
    super(instance)
    this.onEnd(() => {
      if (service(AccountService).isLoggedIn()) broadcast('event:closedInsecureEmailModal')
    })
  }

  get insecureEmail() {
    return this.preferences.getUserPreference('receive_phi_in_email') === 'true'
  }

  get insecurePushes() {
    return this.preferences.getUserPreference('receive_phi_in_pushes') === 'true'
  }

  updateInsecureEmailPreference(isAllowed: boolean) {
    return this.preferences.setUserPreference('receive_phi_in_email', isAllowed)
  }

  updateInsecurePushPreference(isAllowed: boolean) {
    return this.preferences.setUserPreference('receive_phi_in_pushes', isAllowed)
  }

  closeInsecureEmailModal() {
    this.modalInstance.close()
  }
}
