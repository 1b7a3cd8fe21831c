interface Act {
  dueAt: number
  /** The member whom it answers. */
  toWhom?: number
  run: () => void
}

let seconds = 0
let acts: Act[] = []
let ticking: ReturnType<typeof setInterval> | undefined

/** The one clock by which the people of the little world act. In tests it stands still until it is moved. */
export function startClock(isMoved = false) {
  stopClock()
  if (!isMoved) ticking = setInterval(() => letTimePass(1), 1000).unref()
}

export function stopClock() {
  clearInterval(ticking)
  acts = []
}

/** Somebody acts once, so many seconds from now: the answer to a message, for instance. */
export function after(delay: number, run: () => void, toWhom?: number) {
  acts.push({ dueAt: seconds + delay, run, toWhom })
}

/** Somebody acts again and again. */
export function every(pause: number, run: () => void) {
  after(pause, () => {
    every(pause, run)
    run()
  })
}

/** In the order in which they are due, on request only what answers one member. One that fails holds up nobody. */
export function letTimePass(duration: number, toWhom?: number) {
  const end = seconds + duration
  const isDue = (act: Act) => act.dueAt <= end && (toWhom === undefined || act.toWhom === toWhom)
  for (;;) {
    const next = acts.filter(isDue).sort((one, other) => one.dueAt - other.dueAt)[0]
    if (!next) break
    acts = acts.filter((act) => act !== next)
    seconds = Math.max(seconds, next.dueAt)
    try {
      next.run()
    } catch (error) {
      console.error(error)
    }
  }
  seconds = end
}
