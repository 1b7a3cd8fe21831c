import { Keyboard as plugin } from '@capacitor/keyboard'
import { onPhone } from './phone.ts'

/** The soft keyboard. */
export interface Keyboard {
  hide(): void
  /** Heights in px, as far as the keyboard covers the page: where the web view shrinks for it, 0. */
  listen(listener: KeyboardListener): void
}

export interface KeyboardListener {
  willShow(height: number): void
  willHide(): void
  didHide(): void
}

export const keyboard: Keyboard = {
  hide() {
    if (onPhone) void plugin.hide()
    else if (document.activeElement instanceof HTMLElement) document.activeElement.blur()
  },
  listen(listener) {
    if (onPhone) listenToPhone(listener)
    else if (globalThis.visualViewport) listenToBrowser(globalThis.visualViewport, listener)
  },
}

function listenToPhone(listener: KeyboardListener) {
  let fullHeight = 0
  let keyboardHeight = 0
  const tellCovered = () => {
    const givenWay = Math.max(0, fullHeight - window.innerHeight)
    if (keyboardHeight) listener.willShow(Math.max(0, keyboardHeight - givenWay))
  }
  window.addEventListener('resize', tellCovered)
  void plugin.addListener('keyboardWillShow', (event) => {
    if (!keyboardHeight) fullHeight = window.innerHeight
    keyboardHeight = event.keyboardHeight
    tellCovered()
  })
  void plugin.addListener('keyboardWillHide', () => {
    keyboardHeight = 0
    listener.willHide()
  })
  void plugin.addListener('keyboardDidHide', () => listener.didHide())
}

/** A browser does not tell of its keyboard, but of the part of the page that is left to see. */
function listenToBrowser(viewport: VisualViewport, listener: KeyboardListener) {
  // Address bars come and go too, and are lower.
  const LOWEST = 120
  let isOpen = false
  viewport.addEventListener('resize', () => {
    const covered = Math.round(window.innerHeight - viewport.height * viewport.scale)
    if (covered >= LOWEST) {
      isOpen = true
      listener.willShow(covered)
    } else if (isOpen) {
      isOpen = false
      listener.willHide()
      listener.didHide()
    }
  })
}
