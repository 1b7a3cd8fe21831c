import type { SleepRoutine } from '../../clientservices/sleepRoutine/sleepRoutine.ts'
import { SleepRoutineService } from '../../clientservices/sleepRoutine/sleepRoutineService.ts'
import { service } from '../../foundation/reactive.ts'
import { ScreenCtrl } from '../../foundation/screenCtrl.ts'

/** The screens of the wizard hand one routine on. It is kept nowhere else until it is saved. */
export abstract class WizardScreenCtrl extends ScreenCtrl {
  protected readonly routines = service(SleepRoutineService)
  private readonly handedOn = this.state.params.routine as SleepRoutine | null | undefined
  readonly routine = this.handedOn ?? this.routines.getDefaultRoutine()

  override entered() {
    if (!this.handedOn) void this.routines.goToSleepRoutines({ replace: true })
  }
}
