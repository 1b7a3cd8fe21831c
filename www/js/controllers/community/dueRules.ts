import { PreferencesService } from '../../clientservices/account/preferencesService.ts'
import { UserContextService } from '../../clientservices/session/userContextService.ts'
import type { Controller } from '../../foundation/controller.ts'
import { service } from '../../foundation/reactive.ts'

/**
 * Where the rules of the communities are due, they come before the screen. Answers whether they do; of a phone that
 * may only not know yet that they were accepted, `show` is called later.
 */
export function showDueRules(screen: Controller, show: () => void): boolean {
  const isDue = () => service(PreferencesService).shouldShowCommunityRules()
  if (!isDue()) return false
  const contexts = service(UserContextService)
  const isKnown = !!contexts.retrievedUserContext
  if (isKnown) show()
  else
    contexts.onceUserContextInitialized(() => {
      if (screen.isShown && !screen.hasEnded && isDue()) show()
    })
  return isKnown
}
