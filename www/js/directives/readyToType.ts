import type { Directive } from 'vue'
import { AccessibilityService } from '../clientservices/core/accessibilityService.ts'
import { service } from '../foundation/reactive.ts'

/** The member can write in this field at once, unless the value is false. Screen readers begin at the heading instead. */
export const vReadyToType: Directive<HTMLElement, boolean | undefined> = {
  mounted(field, { value: isWanted = true }) {
    if (!isWanted) return
    const accessibility = service(AccessibilityService)
    accessibility.onceInitialized(() => {
      if (!accessibility.usingScreenReader) field.querySelector('input')?.focus()
    })
  },
}
