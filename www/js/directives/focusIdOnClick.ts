import type { Directive } from 'vue'

/** A tap hands the focus to the element with the given id, once the page shows what the tap has changed. */
export const vFocusIdOnClick: Directive<HTMLElement, string> = {
  mounted: (element, { value: id }) =>
    element.addEventListener('click', () => setTimeout(() => document.getElementById(id)?.focus())),
}
