import { watch } from 'vue'
import type { Layer } from '../foundation/layers.ts'
import { focusPage, takeFocus } from '../helpers/focus.ts'
import type { Overlay } from './overlayStack.ts'

let headings = 0

/** A dialog is named by its heading. One that changes its page is named anew. */
export function nameDialog(dialog?: Element | null, page = dialog) {
  const heading = page?.querySelector('h1, h2')
  if (!dialog || !heading) return
  heading.id ||= `dialog-heading-${++headings}`
  dialog.setAttribute('aria-labelledby', heading.id)
}

/** It takes the focus, unless a part of it already has. */
export function enterDialog(overlay: Element) {
  const dialog = overlay.querySelector<HTMLElement>('[aria-modal]')
  nameDialog(dialog)
  if (!overlay.contains(document.activeElement)) takeFocus(dialog)
}

/** When an overlay closes, the focus returns to where it was when the overlay opened. */
export function useFocusReturn(overlays: readonly Overlay[]) {
  const layers = () => overlays.map(({ layer }) => layer)
  let openers: { layer: Layer; element: Element | null }[] = []

  // At once: as soon as the page below is inert, the browser forgets the focus.
  watch(
    layers,
    (open) => {
      for (const layer of open) {
        if (!openers.some((opener) => opener.layer === layer))
          openers.push({ layer, element: document.activeElement })
      }
    },
    { flush: 'sync' },
  )

  watch(
    layers,
    (open, before) => {
      const top = before.at(-1)
      if (!top || open.includes(top)) return
      // Where the opener has gone too, the next one below takes the focus, at last what lies on top now.
      const index = openers.findIndex(({ layer }) => layer === top)
      const candidates = openers.slice(0, index + 1).map(({ element }) => element)
      if (!candidates.reverse().some(takeFocus)) focusPage()
      openers = openers.slice(0, 1 + openers.findLastIndex(({ layer }) => open.includes(layer)))
    },
    { flush: 'post' },
  )
}
