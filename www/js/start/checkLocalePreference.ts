import { AccountService } from '../clientservices/account/accountService.ts'
import { service } from '../foundation/reactive.ts'
import { locale } from '../platform/locale.ts'

/** The member's language, or else the phone's, which then becomes the member's. */
export async function checkLocalePreference() {
  const account = service(AccountService)
  const preferred = account.getUserPreference('preferred_locale')
  if (preferred) return account.updateLocale(preferred)
  const ofPhone = await locale.language()
  if (ofPhone) await account.setLocale(ofPhone)
}
