import { AccountService } from '../../clientservices/account/accountService.ts'
import { emailDirectionsModal, emailModal, nicknameModal } from '../../clientservices/account/modals.ts'
import { MultiFactorAuthService } from '../../clientservices/account/multiFactorAuthService.ts'
import { ProfileService } from '../../clientservices/account/profileService.ts'
import { requireNetwork } from '../../clientservices/core/requireNetwork.ts'
import { tellFailure } from '../../clientservices/core/tellFailure.ts'
import { DeviceSecurityService } from '../../clientservices/memberSession/deviceSecurityService.ts'
import { SignInService } from '../../clientservices/memberSession/signInService.ts'
import { Controller } from '../../foundation/controller.ts'
import { service } from '../../foundation/reactive.ts'
import { t } from '../../texts.ts'

/** For so long members change their address by themselves. */
const DAYS_TO_EDIT_EMAIL = 3
const DAY = 24 * 60 * 60

/** Names, addresses and what guards the account: rows of the account screen. */
export class ProfileCtrl extends Controller {
  private readonly account = service(AccountService)
  private readonly profile = service(ProfileService)
  private readonly security = service(DeviceSecurityService)
  sendingValidation = false

  get user() {
    return this.account.getAccountUser().user
  }

  get isEmailValidated() {
    return this.profile.isEmailValidated()
  }

  /** The link in the mail may have been opened anywhere. */
  async checkValidation() {
    if (this.isEmailValidated) return
    try {
      const { data } = await this.profile.checkRemoteEmailValidation()
      if (data.validated) this.account.holdUser({ emailVerifiedAt: Date.now() })
    } catch {
      // The next visit asks again.
    }
  }

  showUpdateNickname() {
    void nicknameModal.show()
  }

  showUpdateEmail() {
    const seconds = Math.trunc(Math.abs(Date.now() - (this.user?.createdAt ?? 0)) / 1000)
    if (seconds / DAY < DAYS_TO_EDIT_EMAIL) return void emailModal.show()
    void this.updateEmail()
    void emailDirectionsModal.show()
  }

  showUpdatePhoneNumber() {
    // Closed without a new number.
    service(MultiFactorAuthService)
      .openMFAModal(undefined, true, true)
      .catch(() => {})
  }

  updatePassword() {
    // Closed without a new password.
    service(SignInService)
      .showUpdatePasswordModal()
      .catch(() => {})
  }

  async resendValidationEmail() {
    if (this.sendingValidation || this.user?.confirmationEmailSent) return
    this.sendingValidation = true
    try {
      await this.profile.resendValidationEmail()
      this.account.holdUser({ confirmationEmailSent: true })
    } catch {
      // The member has been told, and can try again.
    }
    this.sendingValidation = false
  }

  get hasActivePasscode() {
    return this.security.hasPasscode()
  }

  /** Sets a passcode, or takes it away at once. */
  showPasscodeModal() {
    if (!requireNetwork('PASSCODE_OFFLINE_ERROR')) return
    if (this.hasActivePasscode)
      this.security.clearPasscode().catch((error: unknown) => tellFailure(error, t('GENERIC_ERROR')))
    else this.security.showNewPasscodePad()
  }

  /** The server asks for a new proof of the address. */
  private async updateEmail() {
    try {
      await this.profile.setEmailAddress(this.user!.email)
    } catch (error) {
      tellFailure(error, t('UPDATE_EMAIL_ERROR'))
    }
  }
}
