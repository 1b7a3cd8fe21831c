import { onMounted, onUnmounted } from 'vue'
import { pressBackButton } from '../foundation/backButton.ts'
import { SCREENS, topLayer } from '../foundation/layers.ts'
import { hardwareBack } from '../platform/hardwareBack.ts'

/** Escape leaves what lies over the screen, but never the screen itself. */
function onKeyDown(event: KeyboardEvent) {
  if (event.key !== 'Escape' || event.isComposing || topLayer() === SCREENS) return
  event.preventDefault()
  pressBackButton()
}

export function useBackKeys() {
  hardwareBack.onPress(pressBackButton)
  onMounted(() => document.addEventListener('keydown', onKeyDown))
  onUnmounted(() => document.removeEventListener('keydown', onKeyDown))
}
