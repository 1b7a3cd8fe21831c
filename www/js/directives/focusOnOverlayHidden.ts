import { nextTick, watch } from 'vue'
import { topLayer } from '../foundation/layers.ts'
import { lasting } from './lasting.ts'
import { readFrom, withScreenReader } from './screenReaderFocus.ts'

/**
 * Screen readers go on here after an overlay has closed, unless the focus could return to what had opened
 * the overlay.
 */
export const vFocusOnOverlayHidden = lasting((element) =>
  watch(topLayer, async () => {
    await nextTick()
    const isLost = document.activeElement === document.body
    if (isLost && !element.closest('[inert]')) withScreenReader(() => void readFrom(element))
  }),
)
