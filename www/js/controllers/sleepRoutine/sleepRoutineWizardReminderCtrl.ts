import type { ScreenState } from '../../foundation/screenCtrl.ts'
import type { WizardGiven } from './wizardScreenCtrl.ts'
import { WizardStepCtrl } from './wizardStepCtrl.ts'

/** When the member wants to be in bed. */
export class SleepRoutineWizardReminderCtrl extends WizardStepCtrl {
  constructor(state: ScreenState<WizardGiven>) {
    super(state, 'MY_REMINDER')
  }

  /** Who goes back from here gives the routine up. */
  protected override keep() {
    this.drafts.drop('sleepWizard')
  }
}
