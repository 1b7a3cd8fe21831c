import type { SubGoal } from '../../clientservices/goals/goal.ts'
import { ModalCtrl } from '../../foundation/modalCtrl.ts'

export interface StepsToShare {
  /** Those that the member has done, the latest first. */
  steps: readonly SubGoal[]
  /** They go to the hope board, and not to a community. */
  isForHopeBoard: boolean
}

/** The member chooses one of the steps that they have done. */
export class ShareStepCtrl extends ModalCtrl<StepsToShare, SubGoal> {
  readonly steps = this.modalInstance.data.steps
  readonly isForHopeBoard = this.modalInstance.data.isForHopeBoard
  experimentOrdinal = 0

  shareExperiment() {
    this.modalInstance.close(this.steps[this.experimentOrdinal]!)
  }

  closeShareExperimentModal() {
    this.modalInstance.dismiss()
  }
}
