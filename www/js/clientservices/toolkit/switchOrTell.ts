import { service } from '../../foundation/reactive.ts'
import { t } from '../../texts.ts'
import { GeneralService } from '../core/generalService.ts'

/** For a switch, which returns to the real state by itself. */
export async function switchOrTell(change: Promise<unknown>) {
  try {
    await change
  } catch {
    service(GeneralService).showToast(t('REMINDER_NOT_SWITCHED'))
  }
}
