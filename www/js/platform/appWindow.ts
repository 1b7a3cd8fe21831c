import { App } from '@capacitor/app'
import { onPhone } from './phone.ts'

export interface AppWindow {
  /** Moves the app to the background. Nothing happens where apps cannot do that themselves. */
  minimise(): void
  /** Starts the app afresh. */
  reload(): void
}

export const appWindow: AppWindow = {
  minimise() {
    if (onPhone) void App.minimizeApp().catch(() => {})
  },
  reload: () => globalThis.location?.reload(),
}
