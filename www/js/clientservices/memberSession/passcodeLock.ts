import { broadcast, once } from '../../foundation/events.ts'
import { Service, service } from '../../foundation/reactive.ts'
import { bgVideo } from '../../platform/bgVideo.ts'
import { toasts } from '../../platform/toasts.ts'
import { AccountService } from '../account/accountService.ts'
import { passcodeLock } from '../account/modals.ts'
import { TokenService } from '../core/tokenService.ts'
import { DeviceSecurityService } from './deviceSecurityService.ts'

/** Covers the app of a member who has chosen a passcode. Whatever wants the member's attention waits. */
export class PasscodeLock extends Service {
  private readonly account = service(AccountService)
  private readonly security = service(DeviceSecurityService)
  private readonly tokens = service(TokenService)
  /** What is due once the lock opens; nothing while it is open. */
  private waiting?: (() => void)[]

  whenOpen(run: () => void) {
    if (this.waiting) this.waiting.push(run)
    else run()
  }

  /** Fulfilled as soon as nothing of the app can be seen any more. */
  async showPasscodeModal() {
    if (this.waiting) return
    if (!this.account.isLoggedIn()) return this.lockOnArrival()
    this.waiting = []
    await this.security.passcodeKept
    if (!this.security.hasPasscode()) return this.open()
    toasts.hide()
    bgVideo.pause()
    try {
      const { result } = await passcodeLock.show()
      result.then(
        () => this.open(),
        // Only a sign-out takes the lock away without the passcode.
        () => (this.waiting = undefined),
      )
    } catch (error) {
      // Refused without a reason while the member chooses a new passcode. Otherwise there is no lock to be had,
      // and somebody else may hold the phone.
      this.open()
      if (error !== undefined) broadcast('event:loginRequired', { isExpired: true })
    }
  }

  /** The last run may have ended after the sign-in, but before it was known whether there is a passcode. */
  private lockOnArrival() {
    const { session } = this.tokens
    if (!this.tokens.hasToken()) return
    once('event:accountUserSet', () => {
      if (session === this.tokens.session) void this.showPasscodeModal()
    })
  }

  private open() {
    const due = this.waiting ?? []
    this.waiting = undefined
    for (const run of due) run()
  }
}
