import { onMounted, onUnmounted, watch } from 'vue'
import { KeyboardService } from '../clientservices/core/keyboardService.ts'
import { service } from '../foundation/reactive.ts'

/** The page ends above the soft keyboard, and the field that is written in stays in sight. */
export function useSoftKeyboard() {
  const keyboard = service(KeyboardService)

  watch(
    () => [keyboard.keyboardOpen, keyboard.keyboardHeight] as const,
    ([isOpen, height]) => {
      document.body.classList.toggle('keyboard-open', isOpen)
      document.documentElement.style.setProperty('--keyboard', `${height}px`)
      if (isOpen) showField(document.activeElement)
    },
  )

  function onFocusIn(event: FocusEvent) {
    if (keyboard.keyboardOpen) showField(event.target as Element)
  }
  onMounted(() => document.addEventListener('focusin', onFocusIn))
  onUnmounted(() => document.removeEventListener('focusin', onFocusIn))
}

/** Leaves a field alone that is in sight already. */
function showField(field: Element | null) {
  if (field?.matches('input, textarea, [contenteditable]')) field.scrollIntoView({ block: 'nearest' })
}
