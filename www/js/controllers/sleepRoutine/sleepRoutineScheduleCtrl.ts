import type { SleepRoutine } from '../../clientservices/sleepRoutine/sleepRoutine.ts'
import { SleepRoutineService } from '../../clientservices/sleepRoutine/sleepRoutineService.ts'
import { service } from '../../foundation/reactive.ts'
import { ScreenCtrl } from '../../foundation/screenCtrl.ts'
import { copyOf } from '../../helpers/copyOf.ts'
import { RoutineForm } from './routineForm.ts'

/** Makes a further routine, or changes one. */
export class SleepRoutineScheduleCtrl extends ScreenCtrl {
  private readonly routines = service(SleepRoutineService)
  private readonly edited = this.state.params.routine as SleepRoutine | null | undefined
  readonly isEditMode = !!this.edited
  readonly form = new RoutineForm(
    this.edited ? copyOf(this.edited) : this.routines.getDefaultRoutine(this.routines.getRoutinesCount() + 1),
  )

  get canBeSaved() {
    return this.form.hasChanged && !this.form.titleError
  }

  async submitRoutine() {
    if (!this.canBeSaved) return
    const { routine } = this.form
    try {
      await (this.isEditMode
        ? this.routines.updateRoutine(routine.id!, routine)
        : this.routines.createRoutine(routine))
    } catch {
      // The member has been told.
      return
    }
    // Without a list behind it, the screen stays.
    this.form.markSaved()
    this.routines.backToMainState()
  }

  async deleteSleepRoutine() {
    try {
      await this.routines.removeRoutine(this.form.routine.id!)
      this.routines.backToMainState()
    } catch {
      // The member has changed their mind, or has been told.
    }
  }
}
