import { SleepRoutineStepsService } from '../../clientservices/sleepRoutine/sleepRoutineStepsService.ts'
import { service } from '../../foundation/reactive.ts'
import { RoutineScreenCtrl } from './routineScreenCtrl.ts'

/** A step of the evening: first a question, then help for those who answer no. */
export abstract class WalkThroughCtrl extends RoutineScreenCtrl {
  protected readonly steps = service(SleepRoutineStepsService)
  protected abstract readonly SECTION_KEY: string
  /** None where the section is one screen. */
  protected readonly SECTION_STEP_KEY?: string
  showStep = false

  startStep() {
    this.showStep = true
  }

  /** Asks the question again. */
  finishStep() {
    this.showStep = false
  }

  goToNextStep() {
    const { routine, SECTION_KEY, SECTION_STEP_KEY } = this
    if (!routine) return
    if (SECTION_STEP_KEY) void this.steps.goToNextStep(routine, SECTION_KEY, SECTION_STEP_KEY)
    else void this.steps.goToNextSection(routine, SECTION_KEY)
  }

  exitRoutine() {
    this.routines.exitSleepRoutine()
  }
}
