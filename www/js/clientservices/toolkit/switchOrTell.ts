import { service } from '../../foundation/reactive.ts'
import { t } from '../../texts.ts'
import { GeneralService } from '../core/generalService.ts'
import { isStale } from '../core/httpReply.ts'

/** For a switch, which returns to the real state by itself. */
export async function switchOrTell(change: Promise<unknown>) {
  try {
    await change
  } catch (error) {
    if (!isStale(error)) service(GeneralService).showToast(t('REMINDER_NOT_SWITCHED'))
  }
}
