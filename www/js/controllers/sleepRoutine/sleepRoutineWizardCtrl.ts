import { SleepRoutineService } from '../../clientservices/sleepRoutine/sleepRoutineService.ts'
import { goToNextWizardStep } from '../../clientservices/sleepRoutine/wizardSteps.ts'
import { service } from '../../foundation/reactive.ts'
import { ScreenCtrl } from '../../foundation/screenCtrl.ts'

/** Tells what a routine is good for, and starts the first one. */
export class SleepRoutineWizardCtrl extends ScreenCtrl {
  start() {
    void goToNextWizardStep(service(SleepRoutineService).getDefaultRoutine())
  }
}
