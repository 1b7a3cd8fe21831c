import { AccountService } from '../clientservices/account/accountService.ts'
import { service } from '../foundation/reactive.ts'
import { locale } from '../platform/locale.ts'

/** The member's language, or else the phone's, which then becomes the member's. */
export async function checkLocalePreference() {
  const account = service(AccountService)
  const chosen = () => account.getUserPreference('preferred_locale')
  const ofPhone = chosen() ? undefined : await locale.language()
  const wanted = chosen() || ofPhone
  if (!wanted) return
  // Until the server has told what the member has chosen, the phone's language is only shown.
  if (chosen() || !account.retrievedUserContext) await account.updateLocale(wanted)
  else await account.setLocale(wanted)
}
