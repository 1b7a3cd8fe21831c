import { SystemBars, SystemBarsStyle, SystemBarType } from '@capacitor/core'
import { StatusBar as plugin, Style } from '@capacitor/status-bar'
import { onPhone } from './phone.ts'

export interface StatusBar {
  /** Dark text stands out on a light page, light text on the app's background. */
  setDarkText(isDark: boolean): void
}

export const statusBar: StatusBar = {
  setDarkText(isDark) {
    if (!onPhone) return
    void plugin.setStyle({ style: isDark ? Style.Light : Style.Dark })
    // When the phone is turned, or at dusk, Android goes back to what it was told here.
    const style = isDark ? SystemBarsStyle.Light : SystemBarsStyle.Dark
    void SystemBars.setStyle({ style, bar: SystemBarType.StatusBar })
  },
}
