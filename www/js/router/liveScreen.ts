import { markRaw, shallowReactive, type Component } from 'vue'
import { reportCaught } from '../foundation/errors.ts'
import { buildIn, type Layer } from '../foundation/layers.ts'
import type { ScreenCtrl, ScreenState } from '../foundation/screenCtrl.ts'
import type { Entry } from './entry.ts'
import type { Screen } from './screen.ts'

let made = 0

/** A screen on the page: shown, on its way out, or kept out of sight for a step back. */
export class LiveScreen implements ScreenState {
  readonly id = ++made
  /** The visit that it shows. One that is kept may go over to another visit of the same state. */
  entry: Entry
  readonly template: Component
  readonly controller: ScreenCtrl<unknown>
  place: 'shown' | 'leaving' | 'kept' = 'shown'
  keptAt = 0
  /** From its entry until it is left, also for a flow that covers it. */
  isShown = true

  /** A tab's screen lies below all that is open, a flow's lies in the window on top. */
  constructor(entry: Entry, { template, controller: Controller }: Screen, layer: Layer) {
    this.entry = entry
    this.template = markRaw(template)
    const screen = shallowReactive(this)
    this.controller = buildIn(layer, () => new Controller(screen as never), screen)
    return screen
  }

  enter() {
    this.isShown = true
    this.call('beforeEnter')
  }

  leave() {
    this.call('beforeLeave')
    this.isShown = false
  }

  get name() {
    return this.entry.name
  }

  get params() {
    return this.entry.params
  }

  get data() {
    return this.entry.data
  }

  /** A step of the screen's life. One that fails does not hold up the change of screens. */
  call(step: 'beforeEnter' | 'entered' | 'beforeLeave' | 'left' | 'end') {
    try {
      this.controller[step]()
    } catch (error) {
      reportCaught(error, `${this.entry.name} failed in ${step}`)
    }
  }
}
