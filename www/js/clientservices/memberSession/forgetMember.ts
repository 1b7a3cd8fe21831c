import { madeServices, service } from '../../foundation/reactive.ts'
import { plainKeysOfMember } from '../../platform/plainKeys.ts'
import { plainStore } from '../../platform/plainStore.ts'
import { toasts } from '../../platform/toasts.ts'
import { AnalyticsService } from '../core/analyticsService.ts'
import { MemberService } from '../core/memberService.ts'
import { OfflineQueues } from '../core/offlineQueue/offlineQueues.ts'
import { TokenService } from '../core/tokenService.ts'
import { UserContexts } from './userContexts.ts'
import { wipeStore, type Wipe } from './wipeStore.ts'

/**
 * Ends everything of the member: at every sign-out, and before another session begins. Nothing is left in
 * memory when it returns, and nothing on the phone when the promise is fulfilled.
 */
export function forgetMember(wipe: Wipe): Promise<boolean> {
  // The token first: without it, what is left opens for nobody.
  service(TokenService).clear()
  service(OfflineQueues).clear({ isSpared: wipe === 'all but unsent' })
  service(AnalyticsService).forgetUser()
  for (const key of plainKeysOfMember) plainStore.remove(key)
  service(UserContexts).forget()
  // The words of a push stay over whatever screen follows.
  toasts.hide()
  // Also those that came with a feature of which the start knows nothing.
  for (const other of madeServices()) if (other instanceof MemberService) other.logout()
  return wipeStore(wipe)
}
