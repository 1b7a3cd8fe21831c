import type { CalmingActivity } from '../../clientservices/calmingStrategies/calmingReminder.ts'
import { CalmingService } from '../../clientservices/calmingStrategies/calmingService.ts'
import { completeActivityModal } from '../../clientservices/calmingStrategies/modals.ts'
import { RelaxService } from '../../clientservices/relax/relaxService.ts'
import { NavigationService } from '../../clientservices/shell/navigationService.ts'
import { OverlayService } from '../../clientservices/shell/overlayService.ts'
import { switchOrTell } from '../../clientservices/toolkit/switchOrTell.ts'
import { service } from '../../foundation/reactive.ts'
import { ScreenCtrl } from '../../foundation/screenCtrl.ts'
import { exploreTabIcon } from '../../helpers/exploreTabIcon.ts'
import { t } from '../../texts.ts'

/** The hour in which thinking is hard: what the member has chosen, one touch away. */
export class CalmingReminderCtrl extends ScreenCtrl {
  private readonly calming = service(CalmingService)
  private readonly overlays = service(OverlayService)
  private readonly id = Number(this.state.params.id)
  readonly reminder = this.derived(() => this.calming.getReminderById(this.id))
  readonly isTurnedOn = this.derived(() => !!this.reminder && this.calming.isReminderTurnedOn(this.reminder))
  readonly activities = this.derived(() =>
    this.reminder ? this.calming.getReminderActiveActivities(this.reminder) : [],
  )

  goBack() {
    service(NavigationService).goBackOr('app.calming-strategies')
  }

  goToTool() {
    void this.calming.goToCalmingStrategies()
  }

  turnOn() {
    return switchOrTell(this.calming.turnOnReminder(this.id))
  }

  async turnOff() {
    const isCertain = await this.overlays.modalPopup.ask({
      title: t('NO_PROBLEM_TITLE'),
      template: t('TURN_ON_CALMING_REMINDER_CONFIRM_TEXT', { exploreTabIcon }),
      confirmText: t('OK_GOT_IT_BTN'),
    })
    if (isCertain) await switchOrTell(this.calming.turnOffReminder(this.id))
  }

  start(activity: CalmingActivity) {
    const { meditationActivityId, activityText } = activity
    if (meditationActivityId) {
      const back = { backState: 'app.calming-reminder', backStateParams: { id: this.id } }
      void service(RelaxService)
        .goToRelaxActivity(meditationActivityId, { activitySource: 'CALMING_STRATEGIES', ...back })
        .catch(() => {})
    } else if (activityText) completeActivityModal.open(activity).catch(() => {})
  }
}
