import type { ScreenState } from '../../foundation/screenCtrl.ts'
import type { SleepRoutineStep } from '../../clientservices/sleepRoutine/sleepRoutine.ts'
import type { WizardStepKey } from '../../clientservices/sleepRoutine/wizardSteps.ts'
import type { TextKey } from '../../texts.ts'
import { select } from './routineForm.ts'
import type { WizardGiven } from './wizardScreenCtrl.ts'
import { WizardStepCtrl } from './wizardStepCtrl.ts'

/** A question whose answers are the steps of a section. Each visit asks it anew. */
export abstract class WizardChoiceCtrl extends WizardStepCtrl {
  readonly steps: SleepRoutineStep[]

  constructor(state: ScreenState<WizardGiven>, key: WizardStepKey) {
    super(state, key)
    this.steps = this.routines.getRoutineCategoryByKey(this.routine, key)?.steps ?? []
    this.choose([])
  }

  choose(chosen: readonly { id: number }[]) {
    select(this.steps, chosen)
  }

  get hasChosen() {
    return this.steps.some(({ active }) => active)
  }
}

/** Any number of answers, also none. */
export interface ChoiceStep extends WizardChoiceCtrl {
  readonly texts: { heading: TextKey; body: TextKey; next: TextKey }
}
