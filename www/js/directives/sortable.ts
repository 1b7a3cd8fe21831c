import Sortable from 'sortablejs'
import type { Directive } from 'vue'
import '../../css/sortable.css'

/**
 * Lets the rows of a list be dragged by their `reorder-handle`s. The function moves the entry in the data, which
 * the list is then drawn from.
 */
export const vSortable: Directive<HTMLElement, (fromIndex: number, toIndex: number) => void> = {
  mounted(list, binding) {
    const isCalm = matchMedia('(prefers-reduced-motion: reduce)').matches
    let before: Node | null
    const sortable = Sortable.create(list, {
      handle: '.reorder-handle',
      animation: isCalm ? 0 : 180,
      // The browser's own dragging knows no touch, and draws a ghost that looks like nothing in the app.
      forceFallback: true,
      // A hand that trembles still taps.
      fallbackTolerance: 10,
      onStart: ({ item }) => (before = item.nextSibling),
      onEnd({ item, oldIndex, newIndex }) {
        // Vue has to find its rows where it has put them.
        list.insertBefore(item, before)
        if (oldIndex !== newIndex) moves.get(list)?.(oldIndex!, newIndex!)
        // The library drops the next click then, and a finger that has dragged makes none: it would be a tap elsewhere.
        else item.click()
      },
    })
    sortables.set(list, sortable)
    moves.set(list, binding.value)
  },
  updated: (list, { value }) => void moves.set(list, value),
  unmounted: (list) => sortables.get(list)?.destroy(),
}

const sortables = new WeakMap<HTMLElement, Sortable>()
const moves = new WeakMap<HTMLElement, (fromIndex: number, toIndex: number) => void>()
