import { watch, type WatchSource } from 'vue'
import type { AppEvents } from '../appEvents.ts'
import { onBackButton } from './backButton.ts'
import { reportCaught } from './errors.ts'
import { on, onNowOrLater, type EventName, type StartEvent } from './events.ts'
import { currentLayer } from './layers.ts'
import { Reactive } from './reactive.ts'

/** Stands behind a screen, modal or popup. What it starts through this class ends with it. */
export abstract class Controller extends Reactive {
  /** What this controller's own back actions rest with. */
  readonly layer = currentLayer()
  private endings: (() => void)[] = []
  hasEnded = false

  onEnd(ending: () => void) {
    // Started after the end, for instance by a late reply: over at once.
    if (this.hasEnded) ending()
    else this.endings.push(ending)
  }

  protected on<E extends EventName>(event: E, listener: (payload: AppEvents[E]) => void) {
    this.onEnd(on(event, listener))
  }

  /** For steps of the start: calls the listener at once where the step has already passed, too. */
  protected onNowOrLater<E extends StartEvent>(event: E, listener: (payload: AppEvents[E]) => void) {
    this.onEnd(onNowOrLater(event, listener))
  }

  protected watch<T>(source: WatchSource<T>, react: (value: T) => void) {
    this.onEnd(watch(source, react))
  }

  protected later(milliseconds: number, run: () => void) {
    const timer = setTimeout(run, milliseconds)
    this.onEnd(() => clearTimeout(timer))
    return timer
  }

  protected every(milliseconds: number, run: () => void) {
    const timer = setInterval(run, milliseconds)
    this.onEnd(() => clearInterval(timer))
    return timer
  }

  /** Takes the back button while no overlay covers this screen. The returned function gives it back. */
  protected onBackButton(priority: number, action: () => void) {
    const giveBack = onBackButton(priority, action, this.layer)
    this.onEnd(giveBack)
    return giveBack
  }

  end() {
    if (this.hasEnded) return
    this.hasEnded = true
    for (const ending of this.endings.splice(0)) {
      try {
        ending()
      } catch (error) {
        reportCaught(error, 'A screen did not end cleanly')
      }
    }
  }
}
