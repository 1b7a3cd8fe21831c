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
let building: { readonly layer: Layer; readonly sight?: Sight } | undefined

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

/** A screen, or what belongs to it: it may live on while other screens show. */
export interface Sight {
  readonly isShown: boolean
}

/** What the function makes belongs to that layer, whatever lies on top meanwhile, and rests out of that sight. */
export function buildIn<T>(layer: Layer, build: () => T, sight?: Sight): T {
  const outer = building
  building = { layer, sight }
  try {
    return build()
  } finally {
    building = outer
  }
}

export function currentLayer(): Layer {
  return building?.layer ?? topLayer()
}

export function currentSight(): Sight | undefined {
  return building?.sight
}
