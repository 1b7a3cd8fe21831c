/*
 * Holds a routine while it is edited and compares it with a JSON snapshot to tell whether and what
 * has changed. The form works on the very object it is given, so a caller that must keep the
 * original passes a copy.
 */
import type { SleepRoutine, SleepRoutineStep } from '../../clientservices/sleepRoutine/sleepRoutine.ts'
import { Reactive } from '../../foundation/reactive.ts'
import { changesOf } from '../../helpers/changesOf.ts'
import type { TextKey } from '../../texts.ts'

const LONGEST_TITLE = 40

/** What a member fills in to make or change a routine. */
export class RoutineForm extends Reactive {
  readonly routine: SleepRoutine
  private saved: string

  constructor(routine: SleepRoutine) {
    super()
    this.routine = routine
    // Has to come before the snapshot, or setting the marks would itself count as a change. A
    // missing `active` becomes false.
    for (const { steps } of routine.categories) for (const step of steps) step.checked = step.active === true
    this.saved = JSON.stringify(routine)
  }

  get titleError(): TextKey | undefined {
    const { title } = this.routine
    if (title.length > LONGEST_TITLE) return 'ROUTINE_NAME_IS_TOO_LONG'
    return title ? undefined : 'ROUTINE_NAME_REQUIRED_ERROR'
  }

  get hasChanged() {
    // Compares by content, so a value that is changed and set back counts as unchanged.
    return JSON.stringify(this.routine) !== this.saved
  }

  get changes() {
    return changesOf(JSON.parse(this.saved) as SleepRoutine, this.routine)
  }

  /**
   * Makes the present state the new base: `hasChanged` is false again until the next edit.
   */
  markSaved() {
    this.saved = JSON.stringify(this.routine)
  }

  onRoutineStepsSelected(steps: SleepRoutineStep[], selected: readonly SleepRoutineStep[]) {
    select(steps, selected)
  }
}

/** Exactly those are part of the routine. */
export function select(steps: readonly SleepRoutineStep[], selected: readonly { id: number }[]) {
  // Goes by id, not by object, and sets both fields on each step. An empty selection switches all
  // of them off.
  for (const step of steps) step.checked = step.active = selected.some(({ id }) => id === step.id)
}
