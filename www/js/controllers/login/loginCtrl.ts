import DeleteDataDisclaimer from '../../../views/account/account.deleteDataDisclaimer.modal.vue'
import { AccessibilityService } from '../../clientservices/core/accessibilityService.ts'
import { BACK_PRIORITY } from '../../foundation/backButton.ts'
import { service } from '../../foundation/reactive.ts'
import type { ScreenState } from '../../foundation/screenCtrl.ts'
import { LoginHelperCtrl } from './loginHelperCtrl.ts'

const DISCLAIMER = 'DeleteDataDisclaimerModal'

/** What somebody without a session sees: what the app is for, and the ways in. */
export class LoginCtrl extends LoginHelperCtrl {
  private readonly accessibility = service(AccessibilityService)
  slideIndex = 0

  constructor(state: ScreenState) {
    super(state)
    // There was a session after all.
    this.on('event:userContextInitialized', () => void this.loginRedirect())
    this.onBackButton(
      BACK_PRIORITY.tools,
      () => this.slideIndex--,
      () => this.slideIndex > 0,
    )
  }

  get isUsingScreenReader() {
    return this.accessibility.usingScreenReader
  }

  override entered() {
    const { showDataDisclaimer, reset } = this.state.params
    if (String(reset) === 'true') this.showLoginSignup('login', true)
    else if (this.account.isLoggedIn()) void this.loginRedirect()
    else void this.goOnWithCode()
    if (String(showDataDisclaimer) === 'true') this.showDataDisclaimer()
  }

  closeDataDisclaimerModal() {
    this.overlays.closeModal(DISCLAIMER)
    // A reload must not tell it again.
    this.router.update('app.login', { ...this.state.params, showDataDisclaimer: undefined })
  }

  /** The phone has ended the app while the code was read in another one. */
  private async goOnWithCode() {
    const code = await this.awaitedCode.find()
    // In a browser, the way back leads here under the window, which still stands.
    if (!code || this.hasEnded || this.overlays.getModalById('modal2FA')) return
    this.loginData.email = code.email
    this.askForCode(code)
  }

  private showDataDisclaimer() {
    void this.overlays.modal.open({
      modalId: DISCLAIMER,
      frame: 'box',
      template: DeleteDataDisclaimer,
      vm: this,
      backdropClickToClose: false,
    })
  }
}
