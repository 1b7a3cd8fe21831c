import { App } from '@capacitor/app'
import { Capacitor } from '@capacitor/core'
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
  if (Capacitor.getPlatform() === 'android') return listenOnAndroid(event, listener)
  if (onPhone) {
    void (event === 'pause' ? App.addListener('pause', listener) : App.addListener('resume', listener))
    return
  }
  globalThis.document?.addEventListener('visibilitychange', () => {
    if (document.hidden === (event === 'pause')) listener()
  })
}

/** It also pauses the app under every dialog of the system. Only what has left the screen counts as inactive. */
function listenOnAndroid(event: 'pause' | 'resume', listener: () => void) {
  let hasLeft = false
  void App.addListener('appStateChange', ({ isActive }) => {
    if (isActive !== hasLeft) return
    hasLeft = !isActive
    if (hasLeft === (event === 'pause')) listener()
  })
}
