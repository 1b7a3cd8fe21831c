import { Controller } from './controller.ts'

/** The state that a screen was opened for. */
export interface ScreenState {
  readonly name: string
  /** Texts from the address; hidden parameters may hold any record, by reference. */
  readonly params: Record<string, unknown>
  readonly data: Readonly<Record<string, unknown>>
}

/** Stands behind one screen. The router makes it, calls the steps of its life and ends it. */
export abstract class ScreenCtrl extends Controller {
  protected readonly state: ScreenState

  constructor(state: ScreenState) {
    super()
    this.state = state
  }

  /** Before the screen slides in: each time, also when a kept screen comes back. */
  beforeEnter() {}
  /** The screen stands still and can be used. */
  entered() {}
  beforeLeave() {}
  left() {}
}
