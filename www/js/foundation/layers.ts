import { shallowRef } from 'vue'

/**
 * The screens, or one overlay over them. Only what lies on top takes taps, keys and the back button. An overlay
 * that was opened later has the higher number, also when another one takes its time to appear.
 */
export type Layer = number

export const SCREENS: Layer = 0

let latest = SCREENS

export function newLayer(): Layer {
  return ++latest
}

const layers = shallowRef<readonly Layer[]>([SCREENS])
let building: Layer | undefined

/** The open overlays, from the lowest to the highest. Only the overlay stack calls this. */
export function setOverlayLayers(overlays: Layer[]) {
  layers.value = [SCREENS, ...overlays]
}

export function topLayer(): Layer {
  return layers.value.at(-1)!
}

export function isOpenLayer(layer: Layer): boolean {
  return layers.value.includes(layer)
}

/** What the function makes belongs to that layer, whatever lies on top meanwhile. */
export function buildIn<T>(layer: Layer, build: () => T): T {
  const outer = building
  building = layer
  try {
    return build()
  } finally {
    building = outer
  }
}

export function currentLayer(): Layer {
  return building ?? topLayer()
}
