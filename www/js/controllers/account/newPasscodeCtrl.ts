import { GeneralService } from '../../clientservices/core/generalService.ts'
import { tellFailure } from '../../clientservices/core/tellFailure.ts'
import { DeviceSecurityService } from '../../clientservices/session/deviceSecurityService.ts'
import { service } from '../../foundation/reactive.ts'
import { t } from '../../texts.ts'
import { PasscodePadCtrl } from './passcodePadCtrl.ts'

/** Takes a new passcode twice and sets it. */
export class NewPasscodeCtrl extends PasscodePadCtrl {
  private readonly security = service(DeviceSecurityService)
  private readonly general = service(GeneralService)
  private firstPasscode = ''

  readonly canClosePasscodeModal = true
  readonly canShowForgotPasscode = false

  getPasscodeTitle() {
    return t(this.firstPasscode ? 'REENTER_PASSCODE' : 'SET_PASSCODE')
  }

  override addPasscodeEntry(digit: number) {
    this.passcodeError = ''
    return super.addPasscodeEntry(digit)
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
    // Not to be silent about: the next user context takes away a code that the server does not have.
    this.security.setPasscode(passcode).catch((error: unknown) => {
      tellFailure(error, t('PREFERENCE_NOT_SAVED'), (text) => this.general.showToast(text))
    })
    return true
  }
}
