import { nextTick } from 'vue'
import { AccessibilityService } from '../clientservices/core/accessibilityService.ts'
import { service } from '../foundation/reactive.ts'

/** Runs the function once it is known that a screen reader is on. Without one, nothing happens. */
export function withScreenReader(run: () => void) {
  const accessibility = service(AccessibilityService)
  accessibility.onceInitialized(() => {
    if (accessibility.usingScreenReader) run()
  })
}

/** The screen reader goes on reading at this element, which is mostly a heading. */
export async function readFrom(element: HTMLElement) {
  await nextTick()
  if (element.tabIndex < 0) element.tabIndex = -1
  element.focus({ preventScroll: true })
}
