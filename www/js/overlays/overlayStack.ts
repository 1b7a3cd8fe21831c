import { shallowReactive } from 'vue'
import { onBackButton } from '../foundation/backButton.ts'
import { once } from '../foundation/events.ts'
import { setOverlayLayers, type Layer } from '../foundation/layers.ts'
import { Service } from '../foundation/reactive.ts'
import type { OverlayView } from './views.ts'

/**
 * What is opened later lies on top, but not over what must not be missed. Only the lock covers everything but
 * what it opens itself.
 */
const LEVELS = { free: 0, onTop: 1, lock: 2, overLock: 3 }

export interface Overlay {
  readonly layer: Layer
  readonly level: keyof typeof LEVELS
  readonly view: OverlayView
  /** A message may tell why the session is over. Everything else closes with it: it shows what is the member's. */
  readonly outlivesSession?: boolean
}

/** Everything that lies over the screens, the top one last. The overlay host draws it. */
export class OverlayStack extends Service {
  readonly overlays = shallowReactive<Overlay[]>([])

  /** The returned function takes the overlay away; further calls do nothing. */
  add(overlay: Overlay, backPriority: number, goBack: () => void): () => void {
    const endings = [onBackButton(backPriority, goBack, overlay.layer)]
    // Windows see to it themselves: some ask before they close.
    if (overlay.view.kind !== 'modal' && !overlay.outlivesSession)
      endings.push(once('event:signedOut', goBack))
    const above = this.overlays.findIndex((other) => isAbove(other, overlay))
    this.overlays.splice(above < 0 ? this.overlays.length : above, 0, overlay)
    this.reportLayers()
    return () => {
      const index = this.overlays.indexOf(overlay)
      if (index < 0) return
      for (const end of endings) end()
      this.overlays.splice(index, 1)
      this.reportLayers()
    }
  }

  private reportLayers() {
    setOverlayLayers(this.overlays.map(({ layer }) => layer))
  }
}

function isAbove(one: Overlay, other: Overlay) {
  const difference = LEVELS[one.level] - LEVELS[other.level]
  return difference > 0 || (difference === 0 && one.layer > other.layer)
}
