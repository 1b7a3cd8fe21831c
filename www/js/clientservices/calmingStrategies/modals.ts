import { service } from '../../foundation/reactive.ts'
import { atTime, formatTo12Hour } from '../../helpers/filters.ts'
import { createModal } from '../../overlays/createModal.ts'
import { onPhone } from '../../platform/phone.ts'
import { t } from '../../texts.ts'
import { CompleteModalService } from '../shell/completeModalService.ts'
import { wizardCompletedText } from '../toolkit/wizardCompleted.ts'

/** Says what to do, for what is no exercise of the app. */
export const completeActivityModal = createModal({
  modalId: 'CompleteActivityModal',
  load: async () => (await import('../../controllers/calmingStrategies/modals.ts')).activityComplete,
})

/** The tool is set up: with a time when it reminds. */
export const wizardCompletedModal = {
  open(notificationTime?: string): Promise<void> {
    const time = notificationTime && formatTo12Hour(notificationTime)
    const text = time
      ? wizardCompletedText(
          t(
            onPhone
              ? 'CALM_STRATEGIES_COMPLETE_MODAL_SUBHEADING'
              : 'CALM_STRATEGIES_COMPLETE_MODAL_SUBHEADING_IN_BROWSER',
            atTime(time),
          ),
          'CALM_STRATEGIES_COMPLETE_MODAL_BODY',
          'CALM_STRATEGIES_COMPLETE_MODAL_BODY_ARIA',
        )
      : wizardCompletedText(
          t('CALM_STRATEGIES_COMPLETE_MODAL_SUBHEADING_ALT'),
          'CALM_STRATEGIES_COMPLETE_MODAL_BODY_ALT',
          'CALM_STRATEGIES_COMPLETE_MODAL_BODY_ALT_ARIA',
        )
    // However it is closed.
    return service(CompleteModalService)
      .open(undefined, text, 'OK_THANKS')
      .catch(() => {})
  },
}
