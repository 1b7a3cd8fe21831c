import type { AppEvents } from '../appEvents.ts'
import { TokenService } from '../clientservices/core/tokenService.ts'
import { OverlayService } from '../clientservices/shell/overlayService.ts'
import { RouterService } from '../clientservices/shell/routerService.ts'
import { broadcast, on } from '../foundation/events.ts'
import { service } from '../foundation/reactive.ts'
import { t } from '../texts.ts'
import { forgetMember } from './forgetMember.ts'

/** Signs the member out whenever any part of the app asks for it. */
export function followSignOuts() {
  on('event:loginRequired', (reason) => {
    // A refused sign-in signs nobody out. Without a session somebody may be signing in just now.
    if (!reason?.attemptedLogin && service(TokenService).hasToken()) endSession(reason)
  })
  on('event:orgDisconnected', () => {
    void service(OverlayService)
      .showAlert(t('DENY_HIPAA_LOGOUT'))
      .then(() => broadcast('event:loginRequired'))
  })
}

function endSession(reason: AppEvents['event:loginRequired']) {
  const router = service(RouterService)
  void forgetMember(reason?.isExpired ? 'all but unsent' : 'all')
  broadcast('event:signedOut')
  if (router.isIn('app.login')) return
  router.go('app.login', { ...reason }, { replace: true, force: true }).then(
    () => router.clearHistory(),
    // A second sign-out has taken over.
    () => {},
  )
}
