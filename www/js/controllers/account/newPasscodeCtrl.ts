import { tellFailure } from '../../clientservices/core/tellFailure.ts'
import { DeviceSecurityService } from '../../clientservices/memberSession/deviceSecurityService.ts'
import { service } from '../../foundation/reactive.ts'
import { t } from '../../texts.ts'
import { PasscodePadCtrl } from './passcodePadCtrl.ts'

/** Takes a new passcode twice and sets it. */
export class NewPasscodeCtrl extends PasscodePadCtrl {
  private readonly security = service(DeviceSecurityService)
  private firstPasscode = ''

  readonly canClosePasscodeModal = true
  readonly canShowForgotPasscode = false

  getPasscodeTitle() {
    return t(this.firstPasscode ? 'REENTER_PASSCODE' : 'SET_PASSCODE')
  }

  protected async take(passcode: string) {
    if (!this.firstPasscode) {
      this.firstPasscode = passcode
      return true
    }
    const isSame = passcode === this.firstPasscode
    this.firstPasscode = ''
    if (!isSame) return false
    this.modalInstance.close()
    this.security.setPasscode(passcode).catch((error: unknown) => tellFailure(error, t('GENERIC_ERROR')))
    return true
  }
}
