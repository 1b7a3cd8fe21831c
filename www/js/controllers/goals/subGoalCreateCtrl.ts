import { Drafts } from '../../clientservices/core/drafts.ts'
import type { ModalInstance } from '../../foundation/modalCtrl.ts'
import { service } from '../../foundation/reactive.ts'
import { SubGoalEditorCtrl, type StepDraft } from './subGoalEditorCtrl.ts'

declare module '../../clientservices/core/drafts.ts' {
  interface DraftForms {
    [step: `step of ${string}`]: StepDraft
  }
}

export interface StepToWrite {
  /** The title of its goal. */
  goal: string
  /** The one to change. */
  step?: StepDraft | undefined
}

/** A new step, or the one that is given. Who has opened the editor saves it. */
export class SubGoalCreateCtrl extends SubGoalEditorCtrl<StepToWrite, StepDraft> {
  private readonly drafts = service(Drafts)
  private readonly place = `step of ${this.modalInstance.data.goal}` as const
  readonly heading = this.modalInstance.data.step ? 'EDIT_LOWER' : 'ADD_A_STEP'

  constructor(modalInstance: ModalInstance<StepToWrite, StepDraft>) {
    const { goal, step } = modalInstance.data
    super(modalInstance, step, step ? undefined : service(Drafts).get(`step of ${goal}`))
    if (step) return
    this.watch(
      () => ({ title: this.title, difficulty: this.difficulty }),
      (draft) => (draft.title ? this.drafts.keep(this.place, draft) : this.drafts.drop(this.place)),
    )
  }

  done() {
    const { title, difficulty } = this
    if (!this.canBeDone) return
    if (!this.modalInstance.data.step) this.drafts.drop(this.place)
    this.modalInstance.close({ title, difficulty })
  }
}
