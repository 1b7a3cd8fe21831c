import { expect, type Page } from '@playwright/test'
import { newMember } from './server.ts'
import { openWithSession } from './session.ts'

/** The page that shows every part of the kit. */
export async function openStyleLibrary(page: Page) {
  await openWithSession(page, await newMember())
  await expect(page.getByRole('tab', { name: 'Home' })).toBeEnabled()
  await page.goto('/#/app/style-library')
  // The longest page of all, on machines that test other things meanwhile.
  await expect(page.getByRole('heading', { name: 'Overlays' })).toBeVisible({ timeout: 20_000 })
}
