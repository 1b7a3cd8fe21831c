/*
 * Gives a wizard question its place among the steps and the way to the next one. A subclass passes
 * its key, from which the position is looked up once; goToNextStep hands on that key with the
 * routine being built.
 */
import type { ScreenState } from '../../foundation/screenCtrl.ts'
import {
  getWizardStepPositionByKey,
  getWizardStepsTotal,
  goToNextWizardStep,
  type WizardStepKey,
} from '../../clientservices/sleepRoutine/wizardSteps.ts'
import { WizardScreenCtrl, type WizardGiven } from './wizardScreenCtrl.ts'

/** One question of the wizard. */
export abstract class WizardStepCtrl extends WizardScreenCtrl {
  private readonly stepKey: WizardStepKey
  readonly position: number
  readonly total = getWizardStepsTotal()

  constructor(state: ScreenState<WizardGiven>, stepKey: WizardStepKey) {
    super(state)
    this.stepKey = stepKey
    this.position = getWizardStepPositionByKey(stepKey)
  }

  goToNextStep() {
    void goToNextWizardStep(this.routine, this.stepKey)
  }
}
