import type { Directive } from 'vue'
import { readFrom, withScreenReader } from './screenReaderFocus.ts'

/** Screen readers begin here as soon as the element is on the page. */
export const vAutofocus: Directive<HTMLElement> = {
  mounted: (element) => withScreenReader(() => void readFrom(element)),
}
