import { expect, type Page } from '@playwright/test'
import type { Wishes } from '../../server/testing/newMember.ts'
import { newMember } from './server.ts'
import { openWithSession } from './session.ts'

/** The page that shows every part of the kit. */
export async function openStyleLibrary(page: Page, wishes?: Wishes) {
  await openWithSession(page, await newMember(wishes))
  await expect(page.getByRole('tab').first()).toBeEnabled()
  await page.goto('/#/app/style-library')
  // The longest page of all, on machines that test other things meanwhile.
  await expect(page.getByRole('heading', { name: 'Overlays' })).toBeVisible({ timeout: 20_000 })
}
