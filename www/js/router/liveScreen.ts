import { markRaw, shallowReactive, type Component } from 'vue'
import { reportCaught } from '../foundation/errors.ts'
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
  readonly controller: ScreenCtrl
  place: 'shown' | 'leaving' | 'kept' = 'shown'
  keptAt = 0

  constructor(entry: Entry, { template, controller: Controller }: Screen) {
    this.entry = entry
    this.template = markRaw(template)
    const screen = shallowReactive(this)
    this.controller = new Controller(screen)
    return screen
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
