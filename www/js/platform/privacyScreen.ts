import { registerPlugin } from '@capacitor/core'
import { onPhone } from './phone.ts'

export interface PrivacyScreen {
  /** Whether the list of open apps shows the app covered. On Android, pictures of the screen are forbidden too. */
  set(isCovered: boolean): void
}

// The native half of @capacitor/privacy-screen: in browsers there is nothing to cover.
const plugin = registerPlugin<Record<'enable' | 'disable', () => Promise<unknown>>>('PrivacyScreen')

export const privacyScreen: PrivacyScreen = {
  set(isCovered) {
    if (onPhone) void (isCovered ? plugin.enable() : plugin.disable()).catch(() => {})
  },
}
