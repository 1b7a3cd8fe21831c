import { on } from '../../foundation/events.ts'
import { service } from '../../foundation/reactive.ts'
import { clearUnencrypted } from '../../platform/encryptedStore.ts'
import { forgetMember } from './forgetMember.ts'
import { SignInService } from './signInService.ts'
import { dueWipe } from './wipeStore.ts'

/** A session begins with nothing of an earlier one, even where nobody has signed out in between. */
export function followSignIns() {
  on('event:sessionStarts', () => {
    clearUnencrypted()
    void forgetMember(dueWipe() ?? 'all but unsent')
  })
}

/** When the member's data does not arrive: the session would open Home later, whoever holds the phone then. */
export function giveUpSignIn() {
  // It takes the token along, of which nothing is left a moment later.
  service(SignInService)
    .logout()
    .catch(() => {})
  void forgetMember('all but unsent')
}
