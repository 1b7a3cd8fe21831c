import { KeepAwake as plugin } from '@capacitor-community/keep-awake'

export interface KeepAwake {
  /** The screen stays lit until the answered function is called. */
  hold(): () => void
  isHeld(): boolean
}

let holders = 0
let change = Promise.resolve()

export const keepAwake: KeepAwake = {
  hold() {
    update(1)
    let isHolding = true
    return () => {
      if (isHolding) update(-1)
      isHolding = false
    }
  },
  isHeld: () => holders > 0,
}

/** A screen that opens holds before the one that closes lets go. */
function update(difference: 1 | -1) {
  const before = holders
  holders += difference
  if (before && holders) return
  // One after the other: a browser grants the first only after a while. Some grant none.
  change = change.then(() => (difference > 0 ? plugin.keepAwake() : plugin.allowSleep())).catch(() => {})
}
