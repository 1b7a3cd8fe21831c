import { AccountService } from '../../clientservices/accountService.ts'
import { ModalCtrl } from '../../foundation/modalCtrl.ts'
import { service } from '../../foundation/reactive.ts'

/** Closed in any other way, the terms come back with the next user context. */
export class AcceptTermsModalCtrl extends ModalCtrl {
  acceptTerms() {
    this.modalInstance.close()
    void service(AccountService).userAcceptTerms()
  }
}
