import type { UserContext } from '../../clientservices/account/userContext.ts'
import { AccountService } from '../../clientservices/accountService.ts'
import { HttpFailure, isStale } from '../../clientservices/httpReply.ts'
import { RouterService } from '../../clientservices/routerService.ts'
import { TokenService } from '../../clientservices/tokenService.ts'
import { reportCaught } from '../../foundation/errors.ts'
import { broadcast } from '../../foundation/events.ts'
import { service } from '../../foundation/reactive.ts'
import { initializeUserContext } from './initializeUserContext.ts'
import { Notices } from './notices.ts'
import { PasscodeLock } from './passcodeLock.ts'

/** Fetches everything that the server knows of the member. Answers whether it has arrived; never rejects. */
export async function retrieveUserContext(): Promise<boolean> {
  const router = service(RouterService)
  if (!service(TokenService).hasToken()) {
    if (router.baseView !== 'loginContent') void router.go('app.login', {}, { replace: true })
    return false
  }
  const context = await fetchUserContext()
  if (!context) return false
  await initializeUserContext(context)
  // The phone's question for the camera or the microphone would tear the window apart.
  const isInSession = router.isIn('videochat') || router.isIn('app.group-session')
  if (!isInSession) service(PasscodeLock).whenOpen(() => service(Notices).checkForVersionUpdate(context))
  return true
}

async function fetchUserContext(): Promise<UserContext | undefined> {
  try {
    return await service(AccountService).findUserContext()
  } catch (error) {
    // After a sign-out nobody waits for it any more.
    if (isStale(error)) return undefined
    if (!(error instanceof HttpFailure)) reportCaught(error, 'The user context cannot be fetched')
    broadcast('event:userContextInitFailed')
    return undefined
  }
}
