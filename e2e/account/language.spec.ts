/*
 * Checks that a browser set to French gets the app in French, the notice about a lost connection
 * included.
 */
import { expect, test } from '@playwright/test'

test.use({ locale: 'fr-FR' })

test('speaks the language of the device from the start', async ({ page, context }) => {
  await page.goto('/')
  await expect(page.locator('html')).toHaveAttribute('lang', 'fr')
  await context.setOffline(true)
  await expect(page.getByRole('status').getByText('hors ligne')).toBeVisible()
})
