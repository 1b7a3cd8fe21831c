import { Controller } from './controller.ts'

/** The state that a screen was opened for. */
export interface ScreenState<Params = Record<string, unknown>> {
  readonly name: string
  /** Texts from the address; hidden parameters may hold any record, by reference. */
  readonly params: Params
  readonly data: Readonly<Record<string, unknown>>
}

/**
 * Stands behind one screen. The router makes it, calls the steps of its life and ends it. One that is handed records
 * names its row: `ScreenCtrl<StateParams['app.goals-steps']>`.
 */
export abstract class ScreenCtrl<Params = Record<string, unknown>> extends Controller {
  protected readonly state: ScreenState<Params>

  constructor(state: ScreenState<Params>) {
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
