import { test as base } from '@playwright/test'
import { Phone, type Platform } from './phone.ts'

export interface Fixtures {
  /** Around the app from the start, in a journey that asks for it. */
  phone: Phone
  /** Puts a phone around every journey: the project "phone" runs all those with the tag `@phone` so. */
  onPhone: boolean
  platform: Platform
}

export const test = base.extend<Fixtures>({
  platform: ['android', { option: true }],
  onPhone: [false, { option: true }],
  phone: async ({ context, platform }, use) => use(await Phone.around(context, platform)),
  page: async ({ page, context, platform, onPhone }, use) => {
    if (onPhone) await Phone.around(context, platform)
    await use(page)
  },
})
