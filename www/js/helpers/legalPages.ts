/*
 * Hands the addresses of the two legal pages to `browser.openOutside`, one function for each.
 */
import { PRIVACY_POLICY, TERMS_OF_SERVICE } from '../environments/publicPages.ts'
import { browser } from '../platform/browser.ts'

export function showTermsOfService() {
  browser.openOutside(TERMS_OF_SERVICE)
}

export function showPrivacyPolicy() {
  browser.openOutside(PRIVACY_POLICY)
}
