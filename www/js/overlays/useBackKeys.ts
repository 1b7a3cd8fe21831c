import { onMounted, onUnmounted } from 'vue'
import { pressBackButton } from '../foundation/backButton.ts'
import { SCREENS, topLayer } from '../foundation/layers.ts'
import { hardwareBack } from '../platform/hardwareBack.ts'

/** Escape leaves what lies over the screen, one thing at a time, but never the screen itself. */
function onKeyDown(event: KeyboardEvent) {
  if (event.key !== 'Escape' || event.isComposing || topLayer() === SCREENS) return
  event.preventDefault()
  // Held down, it would go on to what lies below, where something may have been written.
  if (event.repeat) return
  pressBackButton()
}

export function useBackKeys() {
  hardwareBack.onPress(pressBackButton)
  onMounted(() => document.addEventListener('keydown', onKeyDown))
  onUnmounted(() => document.removeEventListener('keydown', onKeyDown))
}
