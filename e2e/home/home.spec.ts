import { expect, type Page } from '@playwright/test'
import { accessibilityFaults } from '../support/accessibility.ts'
import { newMember, requestsOf, server } from '../support/server.ts'
import { leaveAndReturn, openWithSession } from '../support/session.ts'
import { test } from '../support/test.ts'
import { takesTouches } from '../support/touches.ts'

const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name })
const quote = /^Words for today/

test('the feed answers a mood, keeps to what the member likes, and begins anew the next day', async ({
  page,
}) => {
  const member = await newMember({ preferences: { completed_journey_intro_5: 'true' } })
  await openWithSession(page, member, { asksForMood: true })
  await page.getByRole('slider', { name: 'Your mood' }).press('End')
  await button(page, 'Done').click()
  await expect(
    page.locator('[aria-live=polite]').filter({ hasText: /Glad to hear it|Got it|Thank you/ }),
  ).toBeVisible()
  // After the worst answer, the way to help stands in words.
  await expect(page.locator('.card').getByRole('button', { name: 'Help in a crisis' })).toBeVisible()
  await expect(page.getByRole('group', { name: 'What could help right now' })).toContainText('Relax')
  expect(await accessibilityFaults(page)).toEqual([])

  const card = page.getByRole('article').filter({ has: button(page, quote) })
  await card.getByRole('button', { name: 'More options' }).click()
  await button(page, 'Less like this').click()
  await expect(card).toBeHidden()
  await expect.poll(() => requestsOf(member, '/feed/prefs/quote')).toHaveLength(1)

  // Without a network the cards are those of the last time, and still lead on.
  await page.route(`${server}/**`, (route) => route.abort())
  await page.reload()
  // The sign that leaves only the landscape also brings the page back, whatever the member tries meanwhile.
  const sign = page.locator('.brand')
  await sign.click()
  await expect(page.getByRole('tablist')).toBeHidden()
  await takesTouches(page)
  await page.mouse.wheel(0, 500)
  await expect(sign).toBeInViewport()
  await sign.click()
  await button(page, 'Calm for a busy mind').first().click()
  await expect(page.getByRole('heading', { name: 'A first pause' })).toBeVisible()
  await page.unroute(`${server}/**`)

  await page.clock.setSystemTime(Date.now() + 24 * 60 * 60 * 1000)
  await page.goto('/')
  await button(page, 'Not right now').click()
  await expect(card).toBeVisible()
})

test('what was told in the evening and not saved is there in the morning', async ({ page }) => {
  await openWithSession(page, await newMember(), { asksForMood: true })
  const mood = page.getByRole('slider', { name: 'Your mood' })
  const note = page.getByRole('textbox')
  await mood.press('End')
  await note.fill('Too tired for more words')
  await page.clock.setSystemTime(Date.now() + 24 * 60 * 60 * 1000)
  await leaveAndReturn(page)
  const begun = button(page, /^Your mood isn’t saved yet/)
  await expect(begun).toBeVisible()
  expect(await accessibilityFaults(page)).toEqual([])
  await begun.click()
  await expect(note).toHaveValue('Too tired for more words')
  await expect(button(page, /Yesterday/)).toBeVisible()
  await button(page, 'Done').click()
  await expect(mood).toBeVisible()
  await expect(begun).toBeHidden()
})

test('a card that comes late moves nothing in sight, and one that is dismissed stays away', async ({
  page,
}) => {
  let answer = () => {}
  const isDue = new Promise<void>((resolve) => (answer = resolve))
  await page.route('**/messaging/cards', async (route) => {
    await isDue
    await route.continue()
  })
  // Everything fits on it.
  await page.setViewportSize({ width: 390, height: 2400 })
  const request = page.waitForRequest('**/messaging/cards')
  await openWithSession(page, await newMember())
  const week = button(page, 'See how your week went')
  await expect(week).toBeVisible()
  await request
  const before = await week.boundingBox()
  const arrival = page.waitForResponse('**/messaging/cards')
  answer()
  await arrival
  // Time enough to show it.
  await page.waitForTimeout(500)
  const dismiss = button(page, 'Dismiss')
  await expect(dismiss).toHaveCount(0)
  expect(await week.boundingBox()).toEqual(before)

  const comeBack = async () => {
    await page.getByRole('tab', { name: 'Explore' }).click()
    // An earlier tap on "Home" would call that off.
    await expect(button(page, 'Tools')).toBeVisible()
    await page.getByRole('tab', { name: 'Home' }).click()
  }
  await comeBack()
  await dismiss.click()
  await expect(dismiss).toHaveCount(0)
  await page.reload()
  await page.waitForResponse('**/messaging/cards')
  await comeBack()
  await expect(week).toBeVisible()
  await expect(dismiss).toHaveCount(0)
})
