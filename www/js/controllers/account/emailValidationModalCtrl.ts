import { ProfileService } from '../../clientservices/account/profileService.ts'
import { ModalCtrl } from '../../foundation/modalCtrl.ts'
import { service } from '../../foundation/reactive.ts'

/** The last e-mail is still being sent, perhaps from an earlier opening. */
let isSending = false

/** Says that a confirmed e-mail address is needed, and sends the link for it again. */
export class EmailValidationModalCtrl extends ModalCtrl {
  close() {
    this.modalInstance.close()
  }

  /** The outcome shows over the screen that has asked. */
  async resendValidationEmail() {
    if (isSending) return
    isSending = true
    this.close()
    try {
      await service(ProfileService).resendValidationEmail()
    } catch {
      // The member has been told.
    }
    isSending = false
  }
}
