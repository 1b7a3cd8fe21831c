import { AccountService } from '../clientservices/account/accountService.ts'
import { on } from '../foundation/events.ts'
import { service } from '../foundation/reactive.ts'
import { clearUnencrypted } from '../platform/encryptedStore.ts'
import { plainStore } from '../platform/plainStore.ts'
import { forgetMember } from './forgetMember.ts'
import { dueWipe } from './wipeStore.ts'

/** The chosen server, and what the onboarding has asked before there was an account. */
const KEPT = ['env', 'notification_timing']

/** A session begins with nothing of an earlier one, even where nobody has signed out in between. */
export function followSignIns() {
  on('event:sessionStarts', () => {
    const account = service(AccountService)
    const { onboardingPhoneNumber } = account
    const kept = KEPT.map((key) => [key, plainStore.get(key)] as const)
    clearUnencrypted()
    void forgetMember(dueWipe() ?? 'all but unsent')
    for (const [key, value] of kept) if (value !== undefined) plainStore.set(key, value)
    if (onboardingPhoneNumber) account.setOnboardingPhoneNumber(onboardingPhoneNumber)
  })
}
