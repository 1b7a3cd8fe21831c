import { expect, test } from '@playwright/test'
import { openStyleLibrary } from './support/styleLibrary.ts'

test.beforeEach(({ page }) => openStyleLibrary(page))

test('a drawer takes the focus and gives it back; one as high as its page covers it', async ({ page }) => {
  await page.getByRole('button', { name: 'Drawers' }).click()
  const opener = page.getByRole('button', { name: 'Before you sleep' })
  const drawer = page.getByRole('region', { name: 'Before you sleep' })
  await opener.press('Enter')
  await expect(drawer.getByRole('button', { name: 'Cancel' })).toBeFocused()
  await drawer.getByLabel('Your list').fill('Call the dentist')
  await drawer.getByRole('button', { name: 'Cancel' }).press('Enter')
  await expect(drawer).toBeHidden()
  await expect(opener).toBeFocused()
  await opener.press('Enter')
  await expect(drawer.getByLabel('Your list')).toHaveValue('Call the dentist')
  await drawer.getByRole('button', { name: 'Put it away' }).press('Enter')

  await page.getByRole('button', { name: 'Next step Walk around the block' }).press('Enter')
  await expect(page.getByRole('heading', { name: 'How hard was it?' })).toBeInViewport()
  await opener.focus()
  await expect(opener).not.toBeFocused()
  await page.getByRole('button', { name: 'Cancel' }).press('Enter')
  await opener.focus()
  await expect(opener).toBeFocused()
})
