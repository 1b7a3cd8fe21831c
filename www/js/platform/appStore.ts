import { InAppReview } from '@capacitor-community/in-app-review'
import { STORE_PAGES } from '../environments/publicPages.ts'
import { browser } from './browser.ts'
import { device } from './device.ts'
import { onPhone } from './phone.ts'

export interface AppStore {
  /** The app's own page in the phone's store. */
  openPage(): void
  /** A browser has no dialog for it: there the app's page opens instead. */
  readonly hasReviews: boolean
  /** Opens the phone's own dialog, as often as the store allows. Nobody learns what the member does there. */
  askForReview(): void
}

export const appStore: AppStore = {
  hasReviews: onPhone,
  openPage: () =>
    browser.openOutside(device.info?.platform === 'ios' ? STORE_PAGES.ios : STORE_PAGES.android),
  askForReview() {
    if (onPhone) void InAppReview.requestReview().catch(() => {})
    else appStore.openPage()
  },
}
