import type { Directive } from 'vue'

/** Focuses the field shortly after the value has become true: an opening modal has settled by then. */
export const vFocusInput: Directive<HTMLElement, boolean> = (field, { value, oldValue }) => {
  if (value && !oldValue) setTimeout(() => field.focus(), 400)
}
