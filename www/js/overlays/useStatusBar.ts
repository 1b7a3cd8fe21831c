import { ref, watch } from 'vue'
import { statusBar } from '../platform/statusBar.ts'
import type { Overlay } from './overlayStack.ts'

const whiteScreens = ref(0)

/** The phone's status bar has dark text over white pages, light text over the landscape. The top page counts. */
export function useStatusBar(overlays: readonly Overlay[]) {
  watch(
    () => {
      const page = overlays.findLast(({ view }) => view.kind === 'modal' && !view.isBox)?.view
      return page?.kind === 'modal' ? !page.isOnPicture : whiteScreens.value > 0
    },
    (isDark) => statusBar.setDarkText(isDark),
    { immediate: true },
  )
}

/** The returned function, to be called once, tells that the white screen is out of sight again. */
export function showWhiteScreen() {
  whiteScreens.value++
  return () => void whiteScreens.value--
}
