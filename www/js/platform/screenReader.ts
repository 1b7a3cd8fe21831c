import { ScreenReader as plugin } from '@capacitor/screen-reader'
import { onPhone } from './phone.ts'

export interface ScreenReader {
  /** Nothing where it cannot be known: browsers keep it to themselves. */
  isRunning(): Promise<boolean | undefined>
  onChange(listener: (isRunning: boolean) => void): void
  /** Behind what is being spoken, or at once. Only members with a screen reader hear it. */
  speak(text: string, interrupts?: boolean): void
}

export const screenReader: ScreenReader = {
  isRunning: async () => (onPhone ? (await plugin.isEnabled()).value : undefined),
  onChange(listener) {
    if (onPhone) void plugin.addListener('stateChange', ({ value }) => listener(value))
  },
  // Not through the plugin: on Android it speaks over the screen reader, in a voice of its own.
  speak(text, interrupts = false) {
    if (!globalThis.document) return
    const region = liveRegion(interrupts ? 'assertive' : 'polite')
    const line = document.createElement('p')
    line.textContent = text
    // Screen readers notice a line only in a region that they already know.
    setTimeout(() => region.append(line), 100)
    setTimeout(() => line.remove(), 10_000)
  },
}

function liveRegion(politeness: 'polite' | 'assertive') {
  const found = document.querySelector(`body > [aria-live=${politeness}]`)
  if (found) return found
  const region = document.createElement('div')
  region.ariaLive = politeness
  region.className = 'for-screen-readers'
  document.body.append(region)
  return region
}
