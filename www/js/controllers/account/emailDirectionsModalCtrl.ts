import { SUPPORT_MAILBOX } from '../../environments/publicPages.ts'
import { ModalCtrl } from '../../foundation/modalCtrl.ts'
import { t } from '../../texts.ts'

/** Says how the address of an older account is changed. */
export class EmailDirectionsModalCtrl extends ModalCtrl {
  getResetText() {
    const email = `<a href="mailto:${SUPPORT_MAILBOX}">${SUPPORT_MAILBOX}</a>`
    return `<p>${t('RESET_EMAIL_DIRECTIONS', { email })}</p>`
  }

  closeEmailModal() {
    this.modalInstance.close()
  }
}
