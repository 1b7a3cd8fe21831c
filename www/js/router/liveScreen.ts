import { markRaw, shallowReactive, type Component } from 'vue'
import { reportCaught } from '../foundation/errors.ts'
import type { ScreenCtrl } from '../foundation/screenCtrl.ts'
import type { Entry } from './entry.ts'
import type { Screen } from './screen.ts'

let made = 0

/** A screen on the page: shown, on its way out, or kept out of sight for a step back. */
export class LiveScreen {
  readonly id = ++made
  readonly entry: Entry
  readonly template: Component
  readonly controller: ScreenCtrl
  place: 'shown' | 'leaving' | 'kept' = 'shown'
  keptAt = 0

  constructor(entry: Entry, { template, controller: Controller }: Screen) {
    this.entry = entry
    this.template = markRaw(template)
    this.controller = new Controller(entry)
    return shallowReactive(this)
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
