/*
 * Lists the member's routines with what each can do now, and passes every touch on to
 * SleepRoutineService by routine id. The list is derived from the service, so no copy of the on or
 * off state has to be kept in step here.
 */
import type { SleepRoutine } from '../../clientservices/sleepRoutine/sleepRoutine.ts'
import { SleepRoutineService } from '../../clientservices/sleepRoutine/sleepRoutineService.ts'
import { switchOrTell } from '../../clientservices/toolkit/switchOrTell.ts'
import { service } from '../../foundation/reactive.ts'
import { ScreenCtrl } from '../../foundation/screenCtrl.ts'
import { animateList } from '../../helpers/motion.ts'

/** The member's routines, each a touch away. */
export class SleepRoutinesCtrl extends ScreenCtrl {
  private readonly service = service(SleepRoutineService)
  /**
   * The flags go on copies made by the spread, not on the service's own routines.
   */
  readonly routines = this.derived(() =>
    this.service.getRoutines().map((routine) => ({
      ...routine,
      isActive: this.service.isRoutineTurnedOn(routine),
      canTurnOn: this.service.canTurnOnRoutine(routine),
      canStart: this.service.canStartRoutine(routine),
    })),
  )

  override beforeEnter() {
    void animateList('.sleep-routines')
  }

  reminderClicked({ id }: SleepRoutine) {
    // It may hold nothing to walk through.
    this.service.goToSleepRoutine(id!).catch(() => {})
  }

  reminderStatusChanged({ id, isActive }: SleepRoutine & { isActive: boolean }) {
    // isActive is the state before the touch, so an active routine is turned off and any other
    // turned on.
    return switchOrTell(isActive ? this.service.turnOffRoutine(id!) : this.service.turnOnRoutine(id!))
  }

  edit({ id }: SleepRoutine) {
    void this.service.goToSleepRoutineEdit(id!)
  }

  add() {
    void this.service.goToSleepRoutineAddNew()
  }
}
