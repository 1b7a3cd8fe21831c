/*
 * Records the finished routine as an activity and then leaves it, once per controller.
 */
import { ActivityService } from '../../clientservices/activities/activityService.ts'
import { SleepRoutineService } from '../../clientservices/sleepRoutine/sleepRoutineService.ts'
import { service } from '../../foundation/reactive.ts'
import { ScreenCtrl } from '../../foundation/screenCtrl.ts'

/** The end of the day. */
export class SleepRoutineEndCtrl extends ScreenCtrl {
  private isOver = false

  endRoutine() {
    // Tapped twice with closed eyes.
    if (this.isOver) return
    // Set before the work and not set back, so a second tap records nothing and leaves nothing
    // twice.
    this.isOver = true
    service(ActivityService).recordActivity('COMPLETED_SLEEP_ROUTINE')
    service(SleepRoutineService).exitSleepRoutine()
  }
}
