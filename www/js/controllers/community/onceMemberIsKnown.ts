import { UserContextService } from '../../clientservices/memberSession/userContextService.ts'
import type { Controller } from '../../foundation/controller.ts'
import { service } from '../../foundation/reactive.ts'

/** Right after a start, this phone may not know yet what the member has seen and accepted. */
export function onceMemberIsKnown(screen: Controller, run: () => void) {
  const contexts = service(UserContextService)
  if (contexts.retrievedUserContext) return run()
  contexts.onceUserContextInitialized(() => {
    if (screen.isShown && !screen.hasEnded) run()
  })
}
