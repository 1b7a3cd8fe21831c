import type { Directive } from 'vue'

/**
 * Keyboards and screen readers go on here after an overlay has closed, unless the focus could return to what
 * had opened the overlay. Without it they go on at the first heading.
 */
export const vFocusOnOverlayHidden: Directive<HTMLElement> = {
  mounted: (element) => element.toggleAttribute('data-starts-here', true),
}
