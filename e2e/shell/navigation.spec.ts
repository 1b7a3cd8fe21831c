import { expect, test, type Page } from '@playwright/test'
import { accessibilityFaults } from '../support/accessibility.ts'
import { newMember } from '../support/server.ts'
import { openWithSession, signOut } from '../support/session.ts'

/** Until the app has followed: it gives each entry of the browser's history its place. */
async function openAddress(page: Page, address: string) {
  await page.evaluate((hash) => void (location.hash = hash), address)
  await page.waitForFunction(() => history.state as unknown)
}
const tab = (page: Page, name: string) => page.getByRole('tab', { name, exact: true })

/** Plain screens: a tool has a way out of its own, past its screens. */
const [help, zones, languages] = ['/app/breathe/help', '/app/account/timezones', '/app/account/languages']

/** All screens are on the phone: a change takes no longer than a tap. */
async function openApp(page: Page) {
  await openWithSession(page, await newMember())
  await page.waitForLoadState('networkidle')
}

test('every way back leads to the same place, and a kept screen is as it was left', async ({ page }) => {
  await openApp(page)
  await page.addStyleTag({ content: '.page { min-height: 3000px }' })
  const scroller = page.locator('.shown [data-scroller]')
  await scroller.evaluate((element) => element.scrollTo(0, 700))

  await openAddress(page, help)
  await expect(tab(page, 'Home')).toBeHidden()
  await openAddress(page, zones)
  await expect(page).toHaveURL(/timezones$/)
  await page.goBack()
  await expect(page).toHaveURL(/help$/)
  await page.goForward()
  await expect(page).toHaveURL(/timezones$/)
  await page.getByRole('button', { name: 'Go back' }).click()
  await expect(page).toHaveURL(/help$/)
  await page.getByRole('button', { name: 'Go back' }).click()

  await expect(page).toHaveURL(/home$/)
  await expect(tab(page, 'Home')).toHaveAttribute('aria-selected', 'true')
  expect(await scroller.evaluate((element) => element.scrollTop)).toBe(700)

  const home = page.getByRole('tabpanel', { name: 'Home', includeHidden: true }).locator('h1')
  // Its address alone opens no session.
  await openAddress(page, '/videochat')
  await expect(page).toHaveURL(/home$/)
  await expect(home).toBeVisible()
  expect(await scroller.evaluate((element) => element.scrollTop)).toBe(700)

  // Whoever opens it by its tab begins at its top.
  await tab(page, 'Explore').click()
  await expect(page).toHaveURL(/explore/)
  await tab(page, 'Home').click()
  await expect(page).toHaveURL(/home$/)
  await expect.poll(() => scroller.evaluate((element) => element.scrollTop)).toBe(0)
})

test('a double tap on the way out is one step', async ({ page }) => {
  await openApp(page)
  await expect(tab(page, 'Home')).toBeEnabled()
  for (const place of ['notifications', 'timezones', 'languages'])
    await openAddress(page, `/app/account/${place}`)
  await page.getByRole('button', { name: 'Go back' }).dblclick()
  await expect(page).toHaveURL(/timezones$/)
  await page.getByRole('button', { name: 'Go back' }).click()
  await expect(page).toHaveURL(/notifications$/)
})

test("after a reload the browser's buttons lead on from where they were", async ({ page }) => {
  await openApp(page)
  await expect(tab(page, 'Home')).toBeEnabled()
  for (const address of [help, zones, languages]) {
    await openAddress(page, address)
    await expect(page.getByRole('heading', { level: 1 })).toBeFocused()
  }
  await page.reload()
  await expect(page.getByRole('heading', { level: 1 })).toBeFocused()
  for (const address of [zones, help, '/app/home']) {
    // Two presses at once are one step.
    await page.waitForTimeout(700)
    await page.goBack()
    await expect(page).toHaveURL(new RegExp(`${address}$`))
    await expect(page.getByRole('heading', { level: 1 })).toBeFocused()
  }
  await page.goForward()
  await expect(page).toHaveURL(/help$/)
})

test('a tab opens its first screen; an address selects its tab; one without a screen leads home', async ({
  page,
}) => {
  await openApp(page)
  await openAddress(page, '/app/account')
  await page.getByRole('button', { name: 'Go back' }).click()
  await tab(page, 'Me').click()
  await expect(page).toHaveURL(/progress\/moodTab\?tab=mood$/)
  await tab(page, 'Care team').click()
  await expect(page).toHaveURL(/careteam$/)
  // From there, every step back leads Home.
  await page.goBack()
  await expect(tab(page, 'Home')).toHaveAttribute('aria-selected', 'true')
  await expect(page).toHaveURL(/home$/)

  await openAddress(page, '/app/communities')
  await expect(tab(page, 'Community')).toHaveAttribute('aria-selected', 'true')
  await openAddress(page, '/app/nowhere')
  await expect(page).toHaveURL(/home$/)
})

test('without a network, screens that need one stay closed and say so', async ({ page, context }) => {
  await openWithSession(page, await newMember())
  await tab(page, 'Explore').click()
  const content = page.getByRole('button', { name: 'Tools', exact: true })
  const place = await content.boundingBox()
  await context.setOffline(true)
  const banner = page.getByText('You’re offline', { exact: true })
  await expect(banner).toBeVisible()
  // It hangs over the title, covers none of it, and moves nothing below.
  const title = page.getByRole('heading', { name: 'Explore', level: 1 })
  const isUncovered = async () => {
    const { y, height } = (await banner.boundingBox())!
    return y + height <= (await title.boundingBox())!.y
  }
  await expect.poll(isUncovered).toBe(true)
  expect(await content.boundingBox()).toEqual(place)

  await openAddress(page, '/app/tools/paths')
  await expect(page.getByText('connect to the internet and try again')).toBeVisible()
  await page.getByRole('button', { name: 'OK, got it' }).click()
  await expect(page).toHaveURL(/explore$/)
  await openAddress(page, '/app/goals')
  await expect(page).toHaveURL(/goals$/)
})

test("after a sign-out no button of the browser opens anything of the member's", async ({ page }) => {
  await openWithSession(page, await newMember())
  await expect(page.getByRole('heading', { level: 1 })).toBeVisible()
  await signOut(page)
  await expect(page).toHaveURL(/login$/)
  await expect(page.getByRole('heading', { level: 1 }).first()).toBeFocused()
  await page.goForward()
  await expect(page).toHaveURL(/login$/)
  await expect(page.getByRole('button', { name: 'I have an account' })).toBeVisible()
})

test('the frame is accessible', async ({ page }) => {
  await openWithSession(page, await newMember())
  await expect(tab(page, 'Home')).toBeEnabled()
  expect(await accessibilityFaults(page)).toEqual([])
  await openAddress(page, '/app/account')
  await expect(page.getByRole('heading', { level: 1 })).toBeFocused()
  expect(await accessibilityFaults(page)).toEqual([])
})
