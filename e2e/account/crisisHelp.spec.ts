/*
 * These tests check that the crisis button leads to numbers to call when the network, or the
 * script of the help page, is missing or late. They do so by cutting the connection, or by
 * blocking or holding back the script. The last two also give the member's organisation a text of
 * its own, which takes the place of the built-in numbers once the page has loaded.
 */
import { expect, test } from '@playwright/test'
import { newMember } from '../support/server.ts'
import { atHome, openWithSession } from '../support/session.ts'

test('help in a crisis has numbers to call, also offline', async ({ page, context }) => {
  await openWithSession(page, await newMember())
  await atHome(page)
  // The app reads its other screens in the background.
  await page.waitForLoadState('networkidle')
  await context.setOffline(true)
  await page.getByRole('button', { name: 'Help in a crisis' }).click()
  await expect(page.getByRole('link', { name: '911' })).toHaveAttribute('href', 'tel:911')
})

test('help in a crisis has numbers to call where its page cannot be loaded', async ({ page }) => {
  // Set up before the app opens, since the app would otherwise fetch this script in the background
  // and have it ready.
  await page.route('**/*screens-*.js', (route) => route.abort())
  await openWithSession(page, await newMember())
  await atHome(page)
  await page.waitForLoadState('networkidle')
  let isRenewed = false
  // `||=` keeps the flag true after a first navigation. Listening starts after the app has loaded,
  // so the opening itself isn't counted.
  page.on('request', (request) => (isRenewed ||= request.isNavigationRequest()))
  // Waiting starts before the click, or a quick reply could be missed.
  const isChecked = page.waitForResponse((response) => response.request().method() === 'HEAD')
  await page.getByRole('button', { name: 'Help in a crisis' }).click()
  await isChecked
  // Leaves a second in which a reload could still follow the check; without it, the flag would be
  // read too early to prove anything.
  await page.waitForTimeout(1000)
  await expect(page.getByRole('link', { name: '911' })).toHaveAttribute('href', 'tel:911')
  expect(isRenewed).toBe(false)
})

test('help in a crisis has numbers to call while its page is still on its way', async ({ page }) => {
  // A promise runs its executor at once, so `arrive` is set before the route needs it; the
  // compiler can't see that, hence the `!`.
  let arrive!: () => void
  const arrived = new Promise<void>((resolve) => (arrive = resolve))
  await page.route('**/*screens-*.js', async (route) => {
    await arrived
    await route.continue()
  })
  const resourceContent = '<p>Call <a href="tel:555">our nurses</a></p>'
  await openWithSession(page, await newMember({ context: { connectionContext: { resourceContent } } }))
  await atHome(page)
  await page.getByRole('button', { name: 'Help in a crisis' }).click()
  // The built-in numbers show while the script is held back. The organisation's text follows only
  // after `arrive()`.
  await expect(page.getByRole('link', { name: '911' })).toHaveAttribute('href', 'tel:911')
  arrive()
  await expect(page.getByRole('link', { name: 'our nurses' })).toBeVisible()
})

test('help in a crisis is what the organisation recommends', async ({ page }) => {
  // The image can't load, so an `onerror` that got into the page would set the title to 1, which
  // the last check looks for.
  const resourceContent =
    '<p>Call <a href="tel:555">our nurses</a></p><img src="x" onerror="document.title = 1">'
  await openWithSession(page, await newMember({ context: { connectionContext: { resourceContent } } }))
  await atHome(page)
  await page.getByRole('button', { name: 'Help in a crisis' }).click()
  await expect(page.getByRole('link', { name: 'our nurses' })).toBeVisible()
  await expect(page.getByRole('link', { name: '988' })).toHaveCount(0)
  await expect(page).not.toHaveTitle('1')
})
