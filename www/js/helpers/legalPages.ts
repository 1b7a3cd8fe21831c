import { WEBSITE } from '../environments/publicPages.ts'
import { browser } from '../platform/browser.ts'

export function showTermsOfService() {
  browser.openOutside(`${WEBSITE}/tos`)
}

export function showPrivacyPolicy() {
  browser.openOutside(`${WEBSITE}/privacy-policy`)
}
