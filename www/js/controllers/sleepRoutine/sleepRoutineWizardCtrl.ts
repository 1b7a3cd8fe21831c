import { Drafts } from '../../clientservices/core/drafts.ts'
import { SleepRoutineService } from '../../clientservices/sleepRoutine/sleepRoutineService.ts'
import { goToNextWizardStep } from '../../clientservices/sleepRoutine/wizardSteps.ts'
import { NavigationService } from '../../clientservices/shell/navigationService.ts'
import { service } from '../../foundation/reactive.ts'
import { ScreenCtrl } from '../../foundation/screenCtrl.ts'

/** Tells what a routine is good for, and starts the first one, or goes on with it after the end of the app. */
export class SleepRoutineWizardCtrl extends ScreenCtrl {
  start() {
    const begun = service(Drafts).get('sleepWizard')
    if (begun) void service(NavigationService).navigate(begun.state, { routine: begun.routine })
    else void goToNextWizardStep(service(SleepRoutineService).getDefaultRoutine())
  }
}
