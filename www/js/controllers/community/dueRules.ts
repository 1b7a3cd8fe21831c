import { PreferencesService } from '../../clientservices/account/preferencesService.ts'
import { UserContextService } from '../../clientservices/memberSession/userContextService.ts'
import type { Controller } from '../../foundation/controller.ts'
import { service } from '../../foundation/reactive.ts'
import { onceMemberIsKnown } from './onceMemberIsKnown.ts'

/**
 * Where the rules of the communities are due, they come before the screen. Answers whether they do; of a phone that
 * may only not know yet that they were accepted, `show` is called later.
 */
export function showDueRules(screen: Controller, show: () => void): boolean {
  const isDue = () => service(PreferencesService).shouldShowCommunityRules()
  if (!isDue()) return false
  const isKnown = !!service(UserContextService).retrievedUserContext
  onceMemberIsKnown(screen, () => {
    if (isDue()) show()
  })
  return isKnown
}
