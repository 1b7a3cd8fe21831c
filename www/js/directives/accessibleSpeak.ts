import type { Directive } from 'vue'
import { AccessibilityService } from '../clientservices/core/accessibilityService.ts'
import { service } from '../foundation/reactive.ts'

/** Screen readers say the text, or that of the element, once when it appears. */
export const vAccessibleSpeak: Directive<HTMLElement, string | undefined> = {
  mounted(element, { value }) {
    const text = value || element.textContent.trim()
    if (text) service(AccessibilityService).speak(text)
  },
}
