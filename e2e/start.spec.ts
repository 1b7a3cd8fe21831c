/*
 * Opens the app with the session of a member named Robin and expects a heading with that name.
 */
import { expect, test } from '@playwright/test'
import { newMember } from './support/server.ts'
import { openWithSession } from './support/session.ts'

test('greets a member who comes back', async ({ page }) => {
  const member = await newMember({ name: 'Robin' })
  await openWithSession(page, member)
  await expect(page.getByRole('heading', { name: 'Robin' })).toBeVisible()
})
