/*
 * Lets the member start a routine or switch it on and off. The routine comes from the base class
 * and may be missing, so each action checks for it first and does nothing without one.
 */
import { SleepRoutineStepsService } from '../../clientservices/sleepRoutine/sleepRoutineStepsService.ts'
import { OverlayService } from '../../clientservices/shell/overlayService.ts'
import { switchOrTell } from '../../clientservices/toolkit/switchOrTell.ts'
import { exploreTabIcon } from '../../helpers/exploreTabIcon.ts'
import { service } from '../../foundation/reactive.ts'
import { t } from '../../texts.ts'
import { RoutineScreenCtrl } from './routineScreenCtrl.ts'

/** Where a reminder leads: the routine can begin, or stop to remind. */
export class SleepRoutineCtrl extends RoutineScreenCtrl {
  get isActive() {
    return !!this.routine && this.routines.isRoutineTurnedOn(this.routine)
  }

  turnOn() {
    if (this.routine) void switchOrTell(this.routines.turnOnRoutine(this.routine.id!))
  }

  async turnOff() {
    const isSure = await service(OverlayService).modalPopup.ask({
      title: t('NO_PROBLEM_TITLE'),
      template: t('TURN_ON_SLEEP_ROUTINE_CONFIRM_TEXT', { exploreTabIcon }),
      confirmText: t('OK_GOT_IT_BTN'),
    })
    // The routine is looked at only after the answer, since it may have gone while the question
    // was open. Any answer but yes leaves it on.
    if (isSure && this.routine) await switchOrTell(this.routines.turnOffRoutine(this.routine.id!))
  }

  start() {
    if (this.routine) void service(SleepRoutineStepsService).goToNextSection(this.routine)
  }
}
