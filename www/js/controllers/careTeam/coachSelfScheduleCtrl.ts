import type { StateParams } from '../../app.routes.ts'
import { PractitionerService } from '../../clientservices/careTeam/practitionerService.ts'
import { NavigationService } from '../../clientservices/shell/navigationService.ts'
import { OverlayService } from '../../clientservices/shell/overlayService.ts'
import { BACK_PRIORITY } from '../../foundation/backButton.ts'
import { ModalCtrl } from '../../foundation/modalCtrl.ts'
import { service } from '../../foundation/reactive.ts'
import { ScreenCtrl, type ScreenState } from '../../foundation/screenCtrl.ts'
import { escapeMarkup } from '../../helpers/escapeMarkup.ts'
import { t } from '../../texts.ts'
import { TherapistScheduleCardCtrl } from '../therapy/therapistScheduleCardCtrl.ts'

/** The window around the steps. */
export class CoachSelfScheduleModalCtrl extends ModalCtrl {}

type Params = StateParams['app.coach-self-schedule.details']

/** A step on the way to a first talk with a new coach. */
abstract class CoachSelfScheduleCtrl extends ScreenCtrl<Params> {
  protected readonly navigation = service(NavigationService)
  /** Nobody when the step was opened by its address: the offer is over then. */
  readonly coach = this.state.params.coach

  override beforeEnter() {
    if (!this.coach) void this.navigation.navigate('app.careteam', {}, { replace: true })
  }
}

/** Offers the talk. */
export class CoachSelfScheduleIntroCtrl extends CoachSelfScheduleCtrl {
  goToCoachDetails() {
    void this.navigation.navigate('app.coach-self-schedule.details', { coach: this.coach })
  }

  closeCoachSelfScheduleModal() {
    void service(PractitionerService).closeCoachSelfScheduleModal()
    const name = escapeMarkup(this.coach!.firstName)
    void service(OverlayService).popup.alert({
      title: t('LETS_GET_STARTED'),
      template: t('COACH_SELF_SCHEDULE_SKIP_BODY', { name }),
      okText: t('OK_GOT_IT_BTN'),
    })
  }
}

/** The times that the coach has free. */
export class CoachSelfScheduleDetailsCtrl extends CoachSelfScheduleCtrl {
  readonly card =
    this.coach &&
    this.part(TherapistScheduleCardCtrl, { practitioner: this.coach, isCoach: true, tab: 'schedule-tab' })

  constructor(state: ScreenState<Params>) {
    super(state)
    // The window itself does not close by it.
    this.onBackButton(BACK_PRIORITY.modal, () => this.goBack())
  }

  goBack() {
    this.navigation.goBack()
  }
}
