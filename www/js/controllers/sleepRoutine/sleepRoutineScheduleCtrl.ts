import type { StateParams } from '../../app.routes.ts'
import { Drafts } from '../../clientservices/core/drafts.ts'
import { SleepRoutineService } from '../../clientservices/sleepRoutine/sleepRoutineService.ts'
import { service } from '../../foundation/reactive.ts'
import { ScreenCtrl, type ScreenState } from '../../foundation/screenCtrl.ts'
import { copyOf } from '../../helpers/copyOf.ts'
import { RoutineForm } from './routineForm.ts'

type Given = StateParams['app.sleep-routine-edit']

declare module '../../clientservices/core/drafts.ts' {
  interface DraftForms {
    /** Its name. */
    [routine: `sleepRoutine ${number}`]: string
  }
}

/** Makes a further routine, or changes one. */
export class SleepRoutineScheduleCtrl extends ScreenCtrl<Given> {
  private readonly routines = service(SleepRoutineService)
  private readonly drafts = service(Drafts)
  private readonly edited = this.state.params.routine
  readonly isEditMode = !!this.edited
  readonly form = new RoutineForm(
    this.edited ? copyOf(this.edited) : this.routines.getDefaultRoutine(this.routines.getRoutinesCount() + 1),
  )

  private readonly place = `sleepRoutine ${this.form.routine.id ?? 0}` as const

  constructor(state: ScreenState<Given>) {
    super(state)
    const { routine } = this.form
    routine.title = this.drafts.get(this.place) ?? routine.title
    this.watch(
      () => routine.title,
      (title) => this.drafts.keep(this.place, title),
    )
  }

  /** Whoever leaves a routine as it was has given the new name up. */
  override left() {
    if (this.isEditMode) this.drafts.drop(this.place)
  }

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
    const { routine, changes } = this.form
    try {
      await (this.isEditMode
        ? this.routines.updateRoutine(routine.id!, changes)
        : this.routines.createRoutine(routine))
      // Without a list behind it, the screen stays.
      this.form.markSaved()
      this.drafts.drop(this.place)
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
