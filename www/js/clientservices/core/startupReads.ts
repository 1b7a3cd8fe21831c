import { broadcast, once } from '../../foundation/events.ts'

declare module '../../appEvents.ts' {
  interface AppEvents {
    'event:initializedFromStorage': undefined
  }
}

/** Tells everybody, once in a run, when the last of the start-up's reads has reached its reader. */
export class StartupReads {
  private isTracking = false
  private readonly pending = new Set<string>()
  isComplete = false

  track() {
    this.isTracking = true
  }

  stopTracking() {
    this.isTracking = false
    this.completeWhenRead()
  }

  begin(key: string) {
    if (this.isTracking) this.pending.add(key)
  }

  /** Takes effect after the handlers of a promise that is settled in this moment. */
  end(key: string) {
    setTimeout(() => {
      if (this.pending.delete(key)) this.completeWhenRead()
    })
  }

  onceComplete(run: () => void) {
    if (this.isComplete) run()
    else once('event:initializedFromStorage', run)
  }

  private completeWhenRead() {
    if (this.isComplete || this.isTracking || this.pending.size > 0) return
    this.isComplete = true
    broadcast('event:initializedFromStorage')
  }
}
