import { currentLayer, isOpenLayer, SCREENS, setOverlayLayers, topLayer, type Layer } from './layers.ts'

/** The higher one runs, alone; of two equals the later. */
export const BACK_PRIORITY = {
  shell: 100,
  tools: 101,
  modal: 200,
  sheet: 300,
  popup: 400,
  override: 1000,
  modalPopup: 1001,
} as const

interface Entry {
  readonly priority: number
  readonly layer: Layer
  readonly action: () => void
}

let entries: Entry[] = []

/**
 * Takes the back button until the returned function is called. The action rests while an overlay covers
 * the screen or overlay that it was registered in.
 */
export function onBackButton(priority: number, action: () => void, layer = currentLayer()): () => void {
  const entry = { priority, layer, action }
  entries.push(entry)
  return () => {
    entries = entries.filter((other) => other !== entry)
  }
}

/** For the phone's button, the browser's back and the escape key. False: nobody wanted it. */
export function pressBackButton(): boolean {
  const top = topLayer()
  const awake = entries.filter(({ layer }) => (isOpenLayer(layer) ? layer : SCREENS) === top)
  const highest = Math.max(...awake.map(({ priority }) => priority))
  const chosen = awake.findLast(({ priority }) => priority === highest)
  chosen?.action()
  return chosen !== undefined
}

/** For tests: as if nothing had ever been opened. */
export function forgetBackActions() {
  entries = []
  setOverlayLayers([])
}
