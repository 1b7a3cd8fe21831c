import type { Directive } from 'vue'

/** Pulls the element up to the top of the page, once the page has settled. */
export const vOffsetTop: Directive<HTMLElement> = {
  mounted: (element) =>
    setTimeout(() => (element.style.marginTop = `${-element.getBoundingClientRect().top}px`), 1000),
}
