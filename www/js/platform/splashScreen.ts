import { SplashScreen as plugin } from '@capacitor/splash-screen'
import { onPhone } from './phone.ts'

export interface SplashScreen {
  /** Gives way to the app. A browser has none. */
  hide(): void
}

export const splashScreen: SplashScreen = {
  hide() {
    if (onPhone) void plugin.hide()
  },
}
