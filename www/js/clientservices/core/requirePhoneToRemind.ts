import { service } from '../../foundation/reactive.ts'
import { onPhone } from '../../platform/phone.ts'
import { t } from '../../texts.ts'
import { GeneralService } from './generalService.ts'

/** Before members choose when to be reminded: in a browser they are told that it can't do that. */
export function requirePhoneToRemind() {
  if (!onPhone) service(GeneralService).showToast(t('ONLY_PHONES_REMIND'))
  return onPhone
}
