import type { Directive } from 'vue'

/** A directive that starts something and ends it, by the function that it gets back, with its element. */
export function lasting(start: (element: HTMLElement) => () => void): Directive<HTMLElement> {
  const endings = new WeakMap<HTMLElement, () => void>()
  return {
    mounted: (element) => void endings.set(element, start(element)),
    unmounted: (element) => endings.get(element)?.(),
  }
}
