import type { StateParams } from '../../app.routes.ts'
import { SleepRoutineService } from '../../clientservices/sleepRoutine/sleepRoutineService.ts'
import { service } from '../../foundation/reactive.ts'
import { ScreenCtrl } from '../../foundation/screenCtrl.ts'
import { copyOf } from '../../helpers/copyOf.ts'
import { RoutineForm } from './routineForm.ts'

/** Makes a further routine, or changes one. */
export class SleepRoutineScheduleCtrl extends ScreenCtrl<StateParams['app.sleep-routine-edit']> {
  private readonly routines = service(SleepRoutineService)
  private readonly edited = this.state.params.routine
  readonly isEditMode = !!this.edited
  readonly form = new RoutineForm(
    this.edited ? copyOf(this.edited) : this.routines.getDefaultRoutine(this.routines.getRoutinesCount() + 1),
  )

  override entered() {
    if (this.state.name === 'app.sleep-routine-edit' && !this.edited) void this.findRoutine()
  }

  /** A link and a reload bring only its id. To the list when it is gone. */
  private async findRoutine() {
    await this.routines.whenRead
    if (this.hasEnded) return
    const options = { replace: true }
    await this.routines
      .goToSleepRoutineEdit(Number(this.state.params.id), options)
      .catch(() => this.routines.goToSleepRoutines(options))
  }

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
      // Without a list behind it, the screen stays.
      this.form.markSaved()
      this.routines.backToMainState()
    } catch {
      // The member has been told.
    }
  }

  async deleteSleepRoutine() {
    try {
      await this.routines.removeRoutine(this.form.routine.id!)
      if (!this.routines.backToMainState()) await this.routines.goToSleepRoutines({ replace: true })
    } catch {
      // The member has changed their mind, or has been told.
    }
  }
}
