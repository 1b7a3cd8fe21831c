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
      showField()
    },
  )

  /** Leaves a field alone that is in sight already. */
  function showField() {
    const field = document.activeElement
    if (keyboard.keyboardOpen && field?.matches('input, textarea, [contenteditable]'))
      field.scrollIntoView({ block: 'nearest' })
  }
  // Phones that end the page above the keyboard do so a moment after they have told of it.
  onMounted(() => {
    document.addEventListener('focusin', showField)
    window.addEventListener('resize', showField)
  })
  onUnmounted(() => {
    document.removeEventListener('focusin', showField)
    window.removeEventListener('resize', showField)
  })
}
