import { service } from '../../foundation/reactive.ts'
import { atTime, formatTo12Hour } from '../../helpers/filters.ts'
import { t } from '../../texts.ts'
import { CompleteModalService } from '../shell/completeModalService.ts'
import { wizardCompletedText } from '../toolkit/wizardCompleted.ts'

/** The first routine stands: tells when it begins, or that it does not remind of itself yet. */
export const wizardCompletedModal = {
  open(notificationTime?: string): Promise<void> {
    const text = wizardCompletedText(
      notificationTime
        ? t('SLEEP_ROUTINE_WIZARD_COMPLETE_MODAL_SUBHEADING', atTime(formatTo12Hour(notificationTime)))
        : t('SLEEP_ROUTINE_WIZARD_COMPLETE_MODAL_NO_REMINDER'),
      'SLEEP_ROUTINE_WIZARD_COMPLETE_MODAL_BODY',
      'SLEEP_ROUTINE_WIZARD_COMPLETE_MODAL_BODY_ARIA',
    )
    // However it is closed.
    return service(CompleteModalService)
      .open('SLEEP_ROUTINE_WIZARD_COMPLETE_MODAL_HEADING', text, 'OK_GOT_IT_BTN')
      .catch(() => {})
  },
}
