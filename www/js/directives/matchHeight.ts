import type { Directive } from 'vue'

/** As high as the first element that matches the selector, once the page has settled. */
export const vMatchHeight: Directive<HTMLElement, string> = {
  mounted: (element, { value: selector }) =>
    setTimeout(() => {
      const model = document.querySelector<HTMLElement>(selector)
      if (model) element.style.height = `${model.offsetHeight}px`
    }, 1000),
}
