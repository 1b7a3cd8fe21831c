import type { Directive } from 'vue'

const SETTLES_AFTER = 200

/**
 * For content that is built anew on the way back: scrolls the page to where it was left, once it stands still,
 * and notes where it is scrolled from then on.
 */
export const vKeepsPlace: Directive<HTMLElement, { scrollPosition: number }> = {
  mounted(element, { value: place }) {
    const scroller = element.closest('[data-scroller]')
    const top = place.scrollPosition
    scroller?.addEventListener('scroll', () => (place.scrollPosition = scroller.scrollTop), { passive: true })
    if (top === 0) return
    const isCalm = matchMedia('(prefers-reduced-motion: reduce)').matches
    const scroll = () => scroller?.scrollTo({ top, behavior: isCalm ? 'auto' : 'smooth' })
    element
      .closest('[data-screen]')
      ?.addEventListener('screen-entered', () => setTimeout(scroll, SETTLES_AFTER), { once: true })
  },
}
