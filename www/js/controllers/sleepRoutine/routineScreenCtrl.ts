import { SleepRoutineService } from '../../clientservices/sleepRoutine/sleepRoutineService.ts'
import { service } from '../../foundation/reactive.ts'
import { ScreenCtrl } from '../../foundation/screenCtrl.ts'

/** Stands behind a screen whose address names a routine. */
export abstract class RoutineScreenCtrl extends ScreenCtrl {
  protected readonly routines = service(SleepRoutineService)
  /** Follows every change of the routine. None when it is gone, or when a link has named another. */
  readonly routine = this.derived(() => this.routines.getRoutineById(Number(this.state.params.id)))

  override entered() {
    void this.leaveWithoutRoutine()
  }

  private async leaveWithoutRoutine() {
    await this.routines.whenRead
    if (!this.routine && !this.hasEnded) void this.routines.goToSleepRoutines({ replace: true })
  }
}
