import { AccountService } from '../clientservices/account/accountService.ts'
import type { UserContext } from '../clientservices/account/userContext.ts'
import { isStale, reportUnlessHttp } from '../clientservices/core/httpReply.ts'
import { TokenService } from '../clientservices/core/tokenService.ts'
import { RouterService } from '../clientservices/shell/routerService.ts'
import { Notices } from '../controllers/shell/notices.ts'
import { PasscodeLock } from '../controllers/shell/passcodeLock.ts'
import { broadcast } from '../foundation/events.ts'
import { service } from '../foundation/reactive.ts'
import { initializeUserContext } from './initializeUserContext.ts'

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
    reportUnlessHttp(error, 'The user context cannot be fetched')
    broadcast('event:userContextInitFailed')
    return undefined
  }
}
