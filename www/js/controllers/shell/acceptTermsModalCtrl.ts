import { ConsentService } from '../../clientservices/account/consentService.ts'
import { PRIVACY_POLICY, TERMS_OF_SERVICE } from '../../environments/publicPages.ts'
import { ModalCtrl } from '../../foundation/modalCtrl.ts'
import { service } from '../../foundation/reactive.ts'
import { t } from '../../texts.ts'

/** Closed in any other way, the terms come back with the next user context. */
export class AcceptTermsModalCtrl extends ModalCtrl {
  getUpdatedAgreementText() {
    return t('UPDATED_AGREEMENT_TEXT', { terms: TERMS_OF_SERVICE, privacy: PRIVACY_POLICY })
  }

  acceptTerms() {
    this.modalInstance.close()
    void service(ConsentService).userAcceptTerms()
  }
}
