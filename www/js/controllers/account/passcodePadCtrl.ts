import { ModalCtrl } from '../../foundation/modalCtrl.ts'
import { t } from '../../texts.ts'

const LENGTH = 4

/** Four digits on a pad of keys. What comes of them is up to the class that extends this one. */
export abstract class PasscodePadCtrl extends ModalCtrl {
  protected enteredPasscode = ''
  passcodeError = ''
  /** How often an entry did not match: each time is shown and said anew. */
  mistakes = 0
  private isBusy = false

  abstract getPasscodeTitle(): string
  abstract readonly canClosePasscodeModal: boolean
  abstract readonly canShowForgotPasscode: boolean
  /** Answers whether the digits are taken. */
  protected abstract take(passcode: string): Promise<boolean>

  hasPasscodeEntry(length: number) {
    return this.enteredPasscode.length >= length
  }

  /** Digits that are typed while the fourth is being checked go nowhere. */
  async addPasscodeEntry(digit: number) {
    if (this.isBusy) return
    this.enteredPasscode += digit
    if (!this.hasPasscodeEntry(LENGTH)) return
    this.isBusy = true
    try {
      if (await this.take(this.enteredPasscode)) return
      this.passcodeError = t('PASSCODE_MATCH_ERROR')
      this.mistakes++
    } finally {
      this.enteredPasscode = ''
      this.isBusy = false
    }
  }

  deletePasscodeCharacter() {
    if (!this.isBusy) this.enteredPasscode = this.enteredPasscode.slice(0, -1)
  }

  forgotPasscode(): void | Promise<void> {}

  closePasscodeModal() {
    this.modalInstance.dismiss()
  }
}
