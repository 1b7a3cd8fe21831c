import { ScreenCtrl } from '../../foundation/screenCtrl.ts'

/** A help screen. Opened as the introduction of a step, it ends with a button in place of the way back. */
export abstract class HelpCtrl extends ScreenCtrl {
  /** From an address it is the text "true". */
  readonly intro = !!this.state.params.intro

  /** Marks the introduction as seen and goes on to the step. */
  abstract confirm(): void
}
