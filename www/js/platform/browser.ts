import { Browser as plugin } from '@capacitor/browser'
import { onPhone } from './phone.ts'

export interface Browser {
  /** Over the app, with a button that leads back. */
  openInApp(url: string): void
  /** In the phone's own browser, or in the app for calls, mails and messages. */
  openOutside(url: string): void
}

export const browser: Browser = {
  openInApp(url) {
    if (onPhone && /^https?:/i.test(url)) void plugin.open({ url })
    else browser.openOutside(url)
  },
  openOutside(url) {
    // An address may come from a link or a push: one that runs as a script must not.
    if (/^(https?|mailto|tel|sms):/i.test(url)) globalThis.window?.open(url, '_blank', 'noopener')
  },
}
