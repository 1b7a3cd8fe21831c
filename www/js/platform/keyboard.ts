import { Capacitor } from '@capacitor/core'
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
  // It lies over the page, while Android ends the page above it.
  const isOfIPhone = Capacitor.getPlatform() === 'ios'
  // The bar with "Done", which the plugin takes away.
  if (isOfIPhone) void plugin.setAccessoryBarVisible({ isVisible: true })
  void plugin.addListener('keyboardWillShow', ({ keyboardHeight }) => {
    // An iPad with keys of its own tells of a height of 0.
    if (keyboardHeight) listener.willShow(isOfIPhone ? keyboardHeight : 0)
  })
  void plugin.addListener('keyboardWillHide', () => listener.willHide())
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
