import { AccountService } from '../../clientservices/account/accountService.ts'
import { ProfileService } from '../../clientservices/account/profileService.ts'
import { ModalCtrl, type ModalInstance } from '../../foundation/modalCtrl.ts'
import { service } from '../../foundation/reactive.ts'

/** The last e-mail is still being sent, perhaps from an earlier opening. */
let isSending = false

/** Says that a confirmed e-mail address is needed, and sends the link for it again. */
export class EmailValidationModalCtrl extends ModalCtrl {
  private readonly profile = service(ProfileService)
  /** A mistyped one shows here. */
  readonly email = service(AccountService).getAccountUser().user!.email

  constructor(modalInstance: ModalInstance) {
    super(modalInstance)
    // Confirmed in the mail app: the way back brings the news.
    this.watch(
      () => this.profile.isEmailValidated(),
      () => this.close(),
    )
  }

  close() {
    this.modalInstance.close()
  }

  /** The outcome shows over the screen that has asked. */
  async resendValidationEmail() {
    if (isSending) return
    isSending = true
    this.close()
    try {
      await this.profile.resendValidationEmail()
    } catch {
      // The member has been told.
    }
    isSending = false
  }
}
