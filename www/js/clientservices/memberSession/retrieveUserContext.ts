import { broadcast } from '../../foundation/events.ts'
import { service } from '../../foundation/reactive.ts'
import { isStale, reportUnlessHttp } from '../core/httpReply.ts'
import { TokenService } from '../core/tokenService.ts'
import { RouterService } from '../shell/routerService.ts'
import { initializeUserContext } from './initializeUserContext.ts'
import type { UserContext } from './userContext.ts'
import { UserContextService } from './userContextService.ts'

/**
 * Fetches everything that the server knows of the member, and takes it in once `isWelcome` is fulfilled. Answers
 * whether it has arrived; never rejects.
 */
export async function retrieveUserContext(isWelcome?: Promise<void>): Promise<boolean> {
  const router = service(RouterService)
  if (!service(TokenService).hasToken()) {
    if (router.baseView !== 'loginContent') void router.go('app.login', {}, { replace: true })
    return false
  }
  const context = await fetchUserContext()
  if (!context) return false
  await isWelcome
  await initializeUserContext(context)
  return true
}

async function fetchUserContext(): Promise<UserContext | undefined> {
  try {
    return await service(UserContextService).findUserContext()
  } catch (error) {
    // After a sign-out nobody waits for it any more.
    if (isStale(error)) return undefined
    reportUnlessHttp(error, 'The user context cannot be fetched')
    broadcast('event:userContextInitFailed')
    return undefined
  }
}
