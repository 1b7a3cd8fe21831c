import { browser } from './browser.ts'
import { onPhone } from './phone.ts'

export interface Mail {
  /** Opens an empty mail. Answers false where there is no app for it. */
  compose(to: string, subject: string): Promise<boolean>
}

/** By then the mail app covers this one. */
const LONGEST_WAY = 1500

export const mail: Mail = {
  compose(to, subject) {
    // Browsers keep to themselves what becomes of it.
    const hasOpened = onPhone ? isCovered() : Promise.resolve(true)
    browser.openOutside(`mailto:${to}?subject=${encodeURIComponent(subject)}`)
    return hasOpened
  },
}

function isCovered() {
  return new Promise<boolean>((resolve) => {
    const signal = AbortSignal.timeout(LONGEST_WAY)
    signal.onabort = () => resolve(false)
    document.addEventListener('visibilitychange', () => resolve(true), { signal })
  })
}
