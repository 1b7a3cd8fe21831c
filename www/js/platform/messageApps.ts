import { App } from '@capacitor/app'
import { browser } from './browser.ts'
import { onPhone } from './phone.ts'

/** Each opens a message that the member sends from there, and answers false where the phone has no app for it. */
export interface MessageApps {
  writeMail(mail: { to?: string; subject: string; body?: string }): Promise<boolean>
  writeText(body: string): Promise<boolean>
}

/** By then the other app covers this one. */
const LONGEST_WAY = 1500

export const messageApps: MessageApps = {
  writeMail({ to = '', subject, body }) {
    const text = body ? `&body=${encodeURIComponent(body)}` : ''
    return open(`mailto:${to}?subject=${encodeURIComponent(subject)}${text}`)
  },
  // iPhones want the "&", others the "?".
  writeText: (body) => open(`sms:?&body=${encodeURIComponent(body)}`),
}

function open(address: string) {
  // Browsers keep to themselves what becomes of it.
  const hasOpened = onPhone ? isCovered() : Promise.resolve(true)
  browser.openOutside(address)
  return hasOpened
}

/** By that app, or by Android's question which of several it shall be: under that, the page is still to be seen. */
function isCovered() {
  return new Promise<boolean>((resolve) => {
    const listening = App.addListener('pause', () => resolve(true))
    setTimeout(() => {
      resolve(false)
      void listening.then((listener) => listener.remove())
    }, LONGEST_WAY)
  })
}
