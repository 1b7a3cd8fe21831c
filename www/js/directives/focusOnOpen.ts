import type { Directive } from 'vue'
import { readFrom, withScreenReader } from './screenReaderFocus.ts'

/** For headings of modals: screen readers begin here, once they have announced the modal itself. */
export const vFocusOnOpen: Directive<HTMLElement> = {
  mounted: (element) => withScreenReader(() => setTimeout(() => void readFrom(element), 1000)),
}
