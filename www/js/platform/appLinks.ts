import { App } from '@capacitor/app'
import { onPhone } from './phone.ts'

export interface AppLinks {
  /** The phone opens the app with one of its addresses. Also tells of the one that has started it. */
  onOpen(listener: (address: string) => void): void
}

/** In a browser the page's own address does this. */
export const appLinks: AppLinks = {
  onOpen(listener) {
    if (onPhone) void App.addListener('appUrlOpen', ({ url }) => listener(url))
  },
}
