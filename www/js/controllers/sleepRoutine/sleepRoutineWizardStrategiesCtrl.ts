/*
 * Lets the member choose among the steps of the strategies section; choosing and moving on are
 * inherited, with the key and texts given here.
 */
import type { ScreenState } from '../../foundation/screenCtrl.ts'
import type { WizardGiven } from './wizardScreenCtrl.ts'
import { WizardChoiceCtrl, type ChoiceStep } from './wizardChoiceCtrl.ts'

/** What helps the member to fall asleep. */
export class SleepRoutineWizardStrategiesCtrl extends WizardChoiceCtrl implements ChoiceStep {
  /**
   * Without "as const" the keys would widen to plain strings.
   */
  readonly texts = {
    heading: 'SLEEP_ROUTINE_WIZARD_STRATEGIES_HEADING',
    body: 'SLEEP_ROUTINE_WIZARD_STRATEGIES_BODY',
    next: 'DONE_BTN',
  } as const

  constructor(state: ScreenState<WizardGiven>) {
    super(state, 'MY_STRATEGIES')
  }
}
