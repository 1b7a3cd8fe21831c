import { AccountService } from '../../clientservices/account/accountService.ts'
import { DeviceSecurityService } from '../../clientservices/memberSession/deviceSecurityService.ts'
import { signOut } from '../../clientservices/memberSession/signOut.ts'
import { OverlayService } from '../../clientservices/shell/overlayService.ts'
import type { ModalInstance } from '../../foundation/modalCtrl.ts'
import { service } from '../../foundation/reactive.ts'
import { t } from '../../texts.ts'
import { PasscodePadCtrl } from './passcodePadCtrl.ts'

/** Covers the app until the member's passcode is entered. */
export class PasscodeLockCtrl extends PasscodePadCtrl {
  private readonly account = service(AccountService)
  private readonly security = service(DeviceSecurityService)
  private readonly overlays = service(OverlayService)

  readonly canClosePasscodeModal = false
  readonly canShowForgotPasscode = true

  constructor(modalInstance: ModalInstance) {
    super(modalInstance)
    // Taken away on another phone: no digits would open this lock any more.
    const isPointless = () => this.account.isLoggedIn() && !this.security.hasPasscode()
    this.watch(isPointless, () => modalInstance.close())
  }

  getPasscodeTitle() {
    return t('ENTER_PASSCODE')
  }

  protected async take(passcode: string) {
    const isRight = await this.security.isPasscode(passcode)
    if (isRight) this.modalInstance.close()
    return isRight
  }

  /** The way out: sign out, sign in again and choose a new code. */
  override async forgotPasscode() {
    const isConfirmed = await this.overlays.popup.confirm({
      template: t('FORGOT_PASSCODE_POPUP'),
      okText: t('SIGN_OUT'),
      overLock: true,
    })
    if (isConfirmed) await signOut('passcode')
  }
}
