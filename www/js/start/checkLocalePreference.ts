import { LocaleService } from '../clientservices/account/localeService.ts'
import { PreferencesService } from '../clientservices/account/preferencesService.ts'
import { UserContextService } from '../clientservices/memberSession/userContextService.ts'
import { broadcast } from '../foundation/events.ts'
import { service } from '../foundation/reactive.ts'
import { locale } from '../platform/locale.ts'

/** The member's language, or else the phone's, which then becomes the member's. */
export async function checkLocalePreference() {
  const memberLocale = service(LocaleService)
  const chosen = () => service(PreferencesService).getUserPreference('preferred_locale')
  const ofPhone = chosen() ? undefined : await locale.language()
  const wanted = chosen() || ofPhone
  if (!wanted) return
  // Until the server has told what the member has chosen, the phone's language is only shown.
  if (chosen() || !service(UserContextService).retrievedUserContext) return memberLocale.updateLocale(wanted)
  const outcome = await memberLocale.setLocale(wanted)
  // What the server has written for the member so far is English.
  if (outcome === 'delivered' && !wanted.startsWith('en')) broadcast('event:userContextRefreshRequest')
}
