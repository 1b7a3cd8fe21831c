import { AccountService } from '../clientservices/account/accountService.ts'
import { on } from '../foundation/events.ts'
import { service } from '../foundation/reactive.ts'
import { clearUnencrypted } from '../platform/encryptedStore.ts'
import { plainStore } from '../platform/plainStore.ts'
import { forgetMember } from './forgetMember.ts'
import { dueWipe } from './wipeStore.ts'

/** A session begins with nothing of an earlier one, even where nobody has signed out in between. */
export function followSignIns() {
  on('event:sessionStarts', () => {
    const account = service(AccountService)
    const { onboardingPhoneNumber } = account
    const env = plainStore.get('env')
    clearUnencrypted()
    void forgetMember(dueWipe() ?? 'all but unsent')
    // The chosen server.
    if (env !== undefined) plainStore.set('env', env)
    if (onboardingPhoneNumber) account.setOnboardingPhoneNumber(onboardingPhoneNumber)
  })
}
