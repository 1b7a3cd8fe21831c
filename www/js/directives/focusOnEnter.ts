import type { Directive } from 'vue'
import { readFrom, withScreenReader } from './screenReaderFocus.ts'

/** For headings of screens: screen readers begin here each time the screen is entered, also on the way back. */
export const vFocusOnEnter: Directive<HTMLElement> = {
  mounted: (element) =>
    element
      .closest('[data-screen]')
      ?.addEventListener('screen-entered', () => withScreenReader(() => void readFrom(element))),
}
