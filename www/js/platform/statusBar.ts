import { StatusBar as plugin, Style } from '@capacitor/status-bar'
import { onPhone } from './phone.ts'

export interface StatusBar {
  /** Dark text stands out on a light page, light text on the app's background. */
  setDarkText(isDark: boolean): void
}

export const statusBar: StatusBar = {
  setDarkText(isDark) {
    if (onPhone) void plugin.setStyle({ style: isDark ? Style.Light : Style.Dark })
  },
}
