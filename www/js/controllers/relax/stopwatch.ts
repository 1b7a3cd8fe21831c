/** Counts the time while it runs, also while the phone lets the app sleep. */
export class Stopwatch {
  private counted = 0
  private since?: number

  get milliseconds() {
    return this.counted + (this.since === undefined ? 0 : Date.now() - this.since)
  }

  run() {
    this.since ??= Date.now()
  }

  pause() {
    this.counted = this.milliseconds
    this.since = undefined
  }

  restart() {
    this.counted = 0
    this.since = Date.now()
  }
}
