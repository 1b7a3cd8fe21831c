import { markRaw, watch, type WatchSource } from 'vue'
import type { AppEvents } from '../appEvents.ts'
import { onBackButton } from './backButton.ts'
import { reportCaught } from './errors.ts'
import { on, onNowOrLater, type EventName, type StartEvent } from './events.ts'
import { buildIn, currentLayer, currentSight } from './layers.ts'
import { Reactive } from './reactive.ts'

/**
 * Stands behind a screen, modal or popup, or a part of one. What it starts through this class ends with it.
 * While its screen lives on behind another one, timers and back actions rest; listeners go on.
 */
export abstract class Controller extends Reactive {
  /** What this controller's own back actions rest with. */
  readonly layer = currentLayer()
  private readonly sight = currentSight()
  private readonly endings = markRaw(new Set<() => void>())
  hasEnded = false

  /** False while another screen shows. */
  get isShown(): boolean {
    return this.sight?.isShown ?? true
  }

  /** The returned function does it now instead. */
  onEnd(ending: () => void): () => void {
    const run = () => {
      if (this.endings.delete(run)) ending()
    }
    this.endings.add(run)
    // Started after the end, for instance by a late reply: over at once.
    if (this.hasEnded) run()
    return run
  }

  /**
   * For sockets, polls, players and all that costs: begins each time the screen comes into sight. What `begin`
   * returns ends it, when the screen is left or ends. With a condition, it goes on only as long as that is true.
   * The returned function puts an end to all.
   */
  whileShown(begin: () => () => void, isWanted = () => true): () => void {
    let stop = () => {}
    const follow = (isDue: boolean) => {
      stop()
      stop = isDue ? begin() : () => {}
    }
    const isDue = () => this.isShown && isWanted()
    const stopFollowing = watch(isDue, follow, { immediate: true, flush: 'sync' })
    return this.onEnd(() => {
      stopFollowing()
      stop()
    })
  }

  /** Makes the controller of a part: it rests and ends with this one, also when it is made late. */
  protected part<Args extends unknown[], Part extends Controller>(
    Part: new (...args: Args) => Part,
    ...args: Args
  ): Part {
    const part = buildIn(this.layer, () => new Part(...args), this)
    part.onEnd(this.onEnd(() => part.end()))
    return part
  }

  protected on<E extends EventName>(event: E, listener: (payload: AppEvents[E]) => void) {
    return this.onEnd(on(event, listener))
  }

  /** For steps of the start: calls the listener at once where the step has already passed, too. */
  protected onNowOrLater<E extends StartEvent>(event: E, listener: (payload: AppEvents[E]) => void) {
    return this.onEnd(onNowOrLater(event, listener))
  }

  watch<T>(source: WatchSource<T>, react: (value: T) => void) {
    return this.onEnd(watch(source, react))
  }

  /** What falls due out of sight is done when the screen shows again. The returned function stops it. */
  protected later(milliseconds: number, run: () => void) {
    const due = Date.now() + milliseconds
    const stop = this.whileShown(() => {
      const timer = setTimeout(() => {
        stop()
        run()
      }, due - Date.now())
      return () => clearTimeout(timer)
    })
    return stop
  }

  /** The same: once for all that was missed. */
  protected every(milliseconds: number, run: () => void) {
    let latest = Date.now()
    return this.whileShown(() => {
      const tick = () => {
        latest = Date.now()
        run()
      }
      if (Date.now() - latest > milliseconds) tick()
      const timer = setInterval(tick, milliseconds)
      return () => clearInterval(timer)
    })
  }

  /** Takes the back button while no overlay covers this screen. The returned function gives it back. */
  protected onBackButton(priority: number, action: () => void, isWanted?: () => boolean) {
    return this.whileShown(() => onBackButton(priority, action, this.layer), isWanted)
  }

  end() {
    if (this.hasEnded) return
    this.hasEnded = true
    for (const ending of [...this.endings]) {
      try {
        ending()
      } catch (error) {
        reportCaught(error, 'A screen did not end cleanly')
      }
    }
  }
}
