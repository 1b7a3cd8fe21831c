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
  template!: Component
  controller!: ScreenCtrl<unknown>
  private readonly layer: Layer
  place: 'shown' | 'leaving' | 'kept' = 'shown'
  keptAt = 0
  /** From its entry until it is left, also for a flow that covers it. */
  isShown = true

  /** A tab's screen lies below all that is open, a flow's lies in the window on top. */
  constructor(entry: Entry, content: Screen, layer: Layer) {
    this.entry = entry
    this.layer = layer
    const screen = shallowReactive(this)
    screen.fill(content)
    return screen
  }

  private fill({ template, controller: Controller }: Screen) {
    this.controller = buildIn(this.layer, () => new Controller(this as never), this)
    this.template = markRaw(template)
  }

  /** Its template cannot be drawn. */
  replaceContent(content: Screen) {
    this.call('end')
    this.fill(content)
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
