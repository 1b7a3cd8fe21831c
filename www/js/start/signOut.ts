import type { AppEvents } from '../appEvents.ts'
import { AccountService } from '../clientservices/account/accountService.ts'
import { AnalyticsService } from '../clientservices/core/analyticsService.ts'
import { TokenService } from '../clientservices/core/tokenService.ts'
import { OverlayService } from '../clientservices/shell/overlayService.ts'
import { RouterService } from '../clientservices/shell/routerService.ts'
import { broadcast, on } from '../foundation/events.ts'
import { service } from '../foundation/reactive.ts'
import { LoadingOverLock } from '../overlays/loading.ts'
import { appWindow } from '../platform/appWindow.ts'
import { marks } from '../platform/plainStore.ts'
import { t } from '../texts.ts'
import { forgetMember } from './forgetMember.ts'
import { dueWipe } from './wipeStore.ts'

const LONGEST_WIPE = 1000

/** For members who want to sign out. Fulfilled when the sign-in screen shows. */
export function signOut(category: 'account' | 'passcode') {
  // It takes the token along, of which nothing is left a moment later. Nobody waits for the reply.
  service(AccountService)
    .logout()
    .catch(() => {})
  service(AnalyticsService).eventTrack('logout', { category })
  return service(LoadingOverLock).showForPromise(endSession(), `${t('SIGNING_OUT')}...`)
}

/** Signs the member out whenever any part of the app asks for it. */
export function followSignOuts() {
  on('event:loginRequired', (reason) => {
    // A refused sign-in signs nobody out. Without a session somebody may be signing in just now.
    if (!reason?.attemptedLogin && service(TokenService).hasToken()) void endSession(reason)
  })
  marks.onChangeElsewhere(() => {
    if (!service(TokenService).hasEndedElsewhere) return
    // While the other tab still wipes the store, this one would do it once more, and maybe too late.
    if (dueWipe()) setTimeout(appWindow.reload, LONGEST_WIPE)
    else appWindow.reload()
  })
  on('event:orgDisconnected', () => {
    void service(OverlayService)
      .showAlert(t('DENY_HIPAA_LOGOUT'))
      .then(() => broadcast('event:loginRequired'))
  })
}

async function endSession(reason: AppEvents['event:loginRequired'] = {}) {
  const router = service(RouterService)
  // What the store holds belongs to whoever has signed in since.
  if (service(TokenService).hasEndedElsewhere) return appWindow.reload()
  void forgetMember(reason.isExpired ? 'all but unsent' : 'all')
  broadcast('event:signedOut')
  if (router.isIn('app.login')) return
  await router.go('app.login', { ...reason }, { replace: true, force: true }).then(
    () => router.clearHistory(),
    // A second sign-out has taken over.
    () => {},
  )
}
