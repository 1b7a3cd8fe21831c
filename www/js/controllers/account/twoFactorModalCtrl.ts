import { HttpFailure } from '../../clientservices/core/httpReply.ts'
import { requireNetwork } from '../../clientservices/core/requireNetwork.ts'
import { mayHaveWorked, sendFailure } from '../../clientservices/core/sendFailure.ts'
import { AwaitedCode, type SentCode } from '../../clientservices/memberSession/awaitedCode.ts'
import { giveUpSignIn } from '../../clientservices/memberSession/beginSession.ts'
import { SignInService } from '../../clientservices/memberSession/signInService.ts'
import type { UserContext } from '../../clientservices/memberSession/userContext.ts'
import { UserContextService } from '../../clientservices/memberSession/userContextService.ts'
import { onBackButton } from '../../foundation/backButton.ts'
import { ModalCtrl, type ModalInstance } from '../../foundation/modalCtrl.ts'
import { service } from '../../foundation/reactive.ts'
import { errorText } from '../../clientservices/core/errorText.ts'
import { t } from '../../texts.ts'

const ABOVE_POPUPS = 401
const TOO_MANY_CODES = 1060

/** Takes the code of a sign-in and answers the member's user context. */
export class TwoFactorModalCtrl extends ModalCtrl<SentCode, UserContext> {
  private readonly awaitedCode = service(AwaitedCode)
  private readonly contexts = service(UserContextService)
  private readonly signIn = service(SignInService)

  readonly email = this.modalInstance.data.email
  readonly twoFactor = this.modalInstance.data.twoFactor
  readonly maskedPhone = this.modalInstance.data.phone && `*******${this.modalInstance.data.phone}`
  code = ''
  errorMessage = ''
  successMessage = ''
  isVerifying = false
  private isSendingAgain = false
  /** The latest one that nobody has answered: the server may have taken it, and takes it no more. */
  private unansweredCode?: string
  private hasSession = false
  private hasContext = false

  constructor(modalInstance: ModalInstance<SentCode, UserContext>) {
    super(modalInstance)
    // Members come back from their mail by the back button, and would lose this place.
    const release = onBackButton(ABOVE_POPUPS, () => release())
    this.onEnd(release)
    // The session of a right code can bring the context by another way: when the member comes back to the app.
    this.on('event:userContextInitialized', () => {
      this.hasContext = true
      this.cancel()
    })
  }

  async verify() {
    if (this.isVerifying) return
    this.successMessage = ''
    if (!requireNetwork('OFFLINE_2FA')) return
    if (!this.code && !this.hasSession) {
      this.errorMessage = t('EMPTY_2FA_ERROR')
      return
    }
    this.isVerifying = true
    this.clearError()
    try {
      await this.sendCode()
      const context = await this.contexts.findUserContext()
      this.hasContext = true
      this.modalInstance.close(context)
    } catch (error) {
      this.errorMessage = this.hasSession ? t('SIGNED_IN_WITHOUT_CONTEXT') : this.codeError(error)
    }
    this.isVerifying = false
  }

  async sendAgain() {
    // The last one was right.
    if (this.hasSession) return this.verify()
    this.successMessage = ''
    // Two codes would cross on their way, and only the later one counts.
    if (!requireNetwork('OFFLINE_2FA') || this.isSendingAgain) return
    this.isSendingAgain = true
    try {
      await this.signIn.resendVerificationCode(this.email)
      if (!this.hasEnded) this.awaitedCode.note(this.modalInstance.data)
      this.clearError()
      this.code = ''
      this.successMessage = t(this.twoFactor === 'sms' ? 'RESEND_SMS_2FA_SUCCESS' : 'RESEND_2FA_SUCCESS')
    } catch (error) {
      const isLimit = error instanceof HttpFailure && error.data?.code === TOO_MANY_CODES
      this.errorMessage = isLimit ? t('USER_REACHED_MAX_NUMBER_ALLOWED_2FA') : errorText(error)
    }
    this.isSendingAgain = false
  }

  clearError() {
    this.errorMessage = ''
  }

  cancel() {
    this.modalInstance.dismiss()
  }

  private codeError(error: unknown) {
    const isUsed = sendFailure(error) === 'refused' && this.code === this.unansweredCode
    if (mayHaveWorked(error)) this.unansweredCode = this.code
    return isUsed ? t('ERROR_SIGN_IN_EXPIRED') : errorText(error)
  }

  /** A code counts once: when only the user context is missing, another try fetches that alone. */
  private async sendCode() {
    if (this.hasSession) return
    await this.signIn.login(this.email, null, Number(this.code))
    this.hasSession = true
    // At once for members who have gone back meanwhile.
    this.onEnd(() => {
      if (!this.hasContext) giveUpSignIn()
    })
  }
}
