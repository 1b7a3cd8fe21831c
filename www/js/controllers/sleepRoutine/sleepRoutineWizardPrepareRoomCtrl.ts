/*
 * Asks one yes-or-no question about the room and turns the reply into a choice of all the
 * section's steps or none. The base class finds those steps in the shared routine and moves the
 * wizard on.
 */
import type { ScreenState } from '../../foundation/screenCtrl.ts'
import { t } from '../../texts.ts'
import type { WizardGiven } from './wizardScreenCtrl.ts'
import { WizardChoiceCtrl } from './wizardChoiceCtrl.ts'

/** Whether the member wants to look after the room each evening. */
export class SleepRoutineWizardPrepareRoomCtrl extends WizardChoiceCtrl {
  readonly answers = [
    { name: t('SLEEP_ROUTINE_WIZARD_PREP_ROOM_ACCEPT_1'), accepts: true, checked: false },
    { name: t('SLEEP_ROUTINE_WIZARD_PREP_ROOM_ACCEPT_2'), accepts: true, checked: false },
    { name: t('SLEEP_ROUTINE_WIZARD_PREP_ROOM_REJECT'), accepts: false, checked: false },
  ]

  constructor(state: ScreenState<WizardGiven>) {
    super(state, 'PREPARE_MY_ROOM')
  }

  answer(accepts: boolean) {
    // The choice comes before the move, since the next screen is handed this routine.
    this.choose(accepts ? this.steps : [])
    this.goToNextStep()
  }
}
