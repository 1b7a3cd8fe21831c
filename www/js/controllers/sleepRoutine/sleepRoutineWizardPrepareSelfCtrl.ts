import type { ScreenState } from '../../foundation/screenCtrl.ts'
import type { WizardGiven } from './wizardScreenCtrl.ts'
import { WizardChoiceCtrl, type ChoiceStep } from './wizardChoiceCtrl.ts'

/** What the member does for a calm end of the day. */
export class SleepRoutineWizardPrepareSelfCtrl extends WizardChoiceCtrl implements ChoiceStep {
  readonly texts = {
    heading: 'SLEEP_ROUTINE_WIZARD_PREP_SELF_HEADING',
    body: 'SLEEP_ROUTINE_WIZARD_PREP_SELF_BODY',
    next: 'CONTINUE',
  } as const

  constructor(state: ScreenState<WizardGiven>) {
    super(state, 'PREPARE_MYSELF')
  }
}
