import { reportCaught } from '../../foundation/errors.ts'
import { broadcast } from '../../foundation/events.ts'
import type { AccountUser } from './accountUser.ts'
import { insecureDeviceModal, newPasscode } from './modals.ts'
import { digestPasscode, isSamePasscode } from './passcode.ts'
import { AccountSignIn } from './signIn.ts'

/** What guards the member's data on this phone: its lock screen, and a passcode of the app's own. */
export abstract class AccountSecurity extends AccountSignIn {
  private passcodeChanges = 0
  /** Fulfilled when `hasPasscode` can be relied on: one that has just arrived takes a moment to be kept. */
  passcodeKept = Promise.resolve()

  /**
   * Accounts with protected health information, and those of practitioners, may be used only on a phone with
   * a secure lock screen. On another one everything is wiped, and the answer is false.
   */
  async checkSecureStorage(): Promise<boolean> {
    if (!this.isPHI() && !this.isPractitioner()) return true
    this.analytics.disable()
    const isSecure = await this.storage.isKeyguardSecure().catch(() => false)
    if (!isSecure) this.handleInsecureStorage()
    return isSecure
  }

  handleInsecureStorage() {
    this.storage.clear().catch(() => {})
    broadcast('event:loginRequired')
    // Stays open over the sign-in screen. A second one is refused while it does.
    void insecureDeviceModal.open()
  }

  hasPasscode() {
    return !!this.accountUser.user?.passcode
  }

  async isPasscode(code: string) {
    const digest = this.accountUser.user?.passcode
    return !!digest && isSamePasscode(code, digest)
  }

  /** Lets the member choose a passcode and sets it. */
  showNewPasscodePad() {
    void newPasscode.open()
  }

  /** Takes effect on the phone before the server has answered. */
  async setPasscode(passcode: string) {
    this.changes.note('passcode')
    await this.keepPasscode(passcode)
    const reply = await this.authHttp.post('/account/setPasscode', { passcode })
    this.changes.note('passcode')
    return reply
  }

  async clearPasscode() {
    this.passcodeChanges++
    this.changeUser({ passcode: undefined })
    const reply = await this.authHttp.post('/account/clearPasscode')
    this.changes.note('passcode')
    return reply
  }

  /**
   * The server's record as the phone holds it: under what the member has changed meanwhile, and without the
   * passcode, which comes in plain digits.
   */
  protected asHeld(accountUser: AccountUser): AccountUser {
    const { user } = accountUser
    if (!user) return accountUser
    const held = this.accountUser.user?.id === user.id ? this.accountUser.user : undefined
    const changed = new Set<string>(this.changes.latest)
    const changes = Object.entries(held ?? {}).filter(([field]) => changed.has(field))
    // Until a new digest is ready the old one goes on guarding the app.
    let passcode = held?.passcode
    if (!held || !changed.has('passcode')) {
      this.passcodeChanges++
      if (user.passcode) this.passcodeKept = this.keepPasscode(user.passcode)
      else passcode = undefined
    }
    return { ...accountUser, user: { ...user, ...Object.fromEntries(changes), passcode } }
  }

  private async keepPasscode(code: string) {
    const change = ++this.passcodeChanges
    try {
      const passcode = await digestPasscode(code)
      if (change === this.passcodeChanges) this.holdUser({ passcode })
    } catch (error) {
      reportCaught(error, 'The passcode cannot be kept')
    }
  }
}
