import type { Directive } from 'vue'
import { AccessibilityService } from '../clientservices/core/accessibilityService.ts'
import { service } from '../foundation/reactive.ts'

/** The member can write in this field at once. Screen readers begin at the heading instead. */
export const vReadyToType: Directive<HTMLElement> = {
  mounted(field) {
    const accessibility = service(AccessibilityService)
    accessibility.onceInitialized(() => {
      if (!accessibility.usingScreenReader) field.querySelector('input')?.focus()
    })
  },
}
