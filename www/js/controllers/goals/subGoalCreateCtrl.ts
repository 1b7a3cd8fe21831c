import type { ModalInstance } from '../../foundation/modalCtrl.ts'
import { SubGoalEditorCtrl, type StepDraft } from './subGoalEditorCtrl.ts'

/** A new step, or the one that is given. Who has opened the editor saves it. */
export class SubGoalCreateCtrl extends SubGoalEditorCtrl<StepDraft | undefined, StepDraft> {
  readonly heading = this.modalInstance.data ? 'EDIT_LOWER' : 'ADD_A_STEP'

  constructor(modalInstance: ModalInstance<StepDraft | undefined, StepDraft>) {
    super(modalInstance, modalInstance.data)
  }

  done() {
    const { title, difficulty } = this
    if (this.canBeDone) this.modalInstance.close({ title, difficulty })
  }
}
