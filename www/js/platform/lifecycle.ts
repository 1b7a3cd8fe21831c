import { App } from '@capacitor/app'
import { reportCaught } from '../foundation/errors.ts'
import { loadDeviceInfo } from './device.ts'
import { onPhone } from './phone.ts'

export interface Lifecycle {
  /** Fulfilled once the phone's facilities can be used. */
  readonly ready: Promise<void>
  onPause(listener: () => void): void
  onResume(listener: () => void): void
}

export const lifecycle: Lifecycle = {
  ready: onPhone
    ? loadDeviceInfo().catch((error: unknown) => reportCaught(error, 'The device told nothing about itself'))
    : Promise.resolve(),
  onPause: (listener) => listen('pause', listener),
  onResume: (listener) => listen('resume', listener),
}

/** In a browser a hidden page is a paused app. */
function listen(event: 'pause' | 'resume', listener: () => void) {
  if (onPhone) {
    void (event === 'pause' ? App.addListener('pause', listener) : App.addListener('resume', listener))
    return
  }
  globalThis.document?.addEventListener('visibilitychange', () => {
    if (document.hidden === (event === 'pause')) listener()
  })
}
