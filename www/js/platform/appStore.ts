import { STORE_PAGES } from '../environments/publicPages.ts'
import { browser } from './browser.ts'
import { device } from './device.ts'

export interface AppStore {
  /** The app's own page in the phone's store. */
  openPage(): void
}

export const appStore: AppStore = {
  openPage: () =>
    browser.openOutside(device.info?.platform === 'ios' ? STORE_PAGES.ios : STORE_PAGES.android),
}
