import type { Directive } from 'vue'
import { keyboard } from '../platform/keyboard.ts'

/** The soft keyboard goes down when the element appears. */
export const vClosesKeyboard: Directive = { mounted: () => keyboard.hide() }
