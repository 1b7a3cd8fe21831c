import type { Directive } from 'vue'
import { readFrom, withScreenReader } from './screenReaderFocus.ts'

/** What a screen reader may still say of the step before. */
const SETTLES_AFTER = 500

/**
 * For headings of steps that replace each other on one screen; the value is the step's number. The button that
 * led here has gone, so keyboards and screen readers go on at the heading.
 */
export const vFocusOnStep: Directive<HTMLElement, number> = {
  mounted(element, { value }) {
    if (value > 1) void readFrom(element)
    withScreenReader(() => setTimeout(() => void readFrom(element), SETTLES_AFTER))
  },
}
