import { watchEffect } from 'vue'
import type { Overlay } from './overlayStack.ts'

const CLASSES = { modal: 'modal-open', popup: 'popup-open', sheet: 'action-sheet-open' } as const

/** Screens style themselves by what lies over them. */
export function usePageClasses(overlays: readonly Overlay[]) {
  watchEffect(() => {
    for (const [kind, name] of Object.entries(CLASSES))
      document.body.classList.toggle(
        name,
        overlays.some(({ view }) => view.kind === kind),
      )
  })
}
