import { SUPPORT_LINK } from '../../environments/publicPages.ts'
import { ModalCtrl } from '../../foundation/modalCtrl.ts'
import { t } from '../../texts.ts'

/** Says how the address of an older account is changed. */
export class EmailDirectionsModalCtrl extends ModalCtrl {
  getResetText() {
    return `<p>${t('RESET_EMAIL_DIRECTIONS', { email: SUPPORT_LINK })}</p>`
  }

  closeEmailModal() {
    this.modalInstance.close()
  }
}
