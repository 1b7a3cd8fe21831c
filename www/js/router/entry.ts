import { shallowReactive } from 'vue'
import type { ScreenState } from '../foundation/screenCtrl.ts'
import { buildAddress, type Params } from './addresses.ts'
import { sameParams, type State } from './states.ts'

/** One visit of a state. Its screen reads it too, and sees when its parameters change. */
export class Entry<Name extends string = string> implements ScreenState {
  state: State<Name>
  params: Params
  /** The entry that it was opened from, maybe in another tab. */
  from: Entry<Name> | undefined = undefined
  /** Where the way out of its feature leads, when whoever opened it has said so. */
  exit: { readonly name: Name; readonly params: Params } | undefined = undefined
  /** The screen still shows, but the way back leads past it. */
  isLeftOut = false

  constructor(state: State<Name>, params: Params) {
    this.state = state
    this.params = params
    // Shallow: records travel between screens by reference.
    return shallowReactive(this)
  }

  get name() {
    return this.state.name
  }

  get data() {
    return this.state.data
  }

  get view() {
    return this.state.view!
  }

  /** Another visit may have led to the same place. */
  leadsTo({ state, params }: Entry) {
    return this.state === state && sameParams(this.params, params)
  }

  get address() {
    return buildAddress(this.state.pattern, this.params)
  }
}
