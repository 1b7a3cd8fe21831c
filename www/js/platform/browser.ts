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
    if (!globalThis.window || !/^(https?|mailto|tel|sms):/i.test(url)) return
    // iPhones open no window once a reply has been waited for. There the page goes to the address itself, which the app
    // on phones hands on to the right one.
    const page = onPhone ? null : window.open(url, '_blank')
    if (page) page.opener = null
    else location.assign(url)
  },
}
