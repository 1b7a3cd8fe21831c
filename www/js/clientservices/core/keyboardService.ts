import { broadcast } from '../../foundation/events.ts'
import { Service } from '../../foundation/reactive.ts'
import { keyboard } from '../../platform/keyboard.ts'

/** What every screen may know of the soft keyboard. */
export class KeyboardService extends Service {
  keyboardOpen = false
  /** How much of the page it covers, in px. */
  keyboardHeight = 0

  constructor() {
    super()
    keyboard.listen({
      willShow: (height) => {
        const wasOpen = this.keyboardOpen
        this.keyboardOpen = true
        this.keyboardHeight = height
        if (!wasOpen) broadcast('keyboard:keyboardWillShow')
      },
      willHide: () => {
        this.keyboardOpen = false
        this.keyboardHeight = 0
        broadcast('keyboard:keyboardWillHide')
      },
      didHide: () => broadcast('keyboard:keyboardDidHide'),
    })
  }

  hide() {
    keyboard.hide()
  }
}
