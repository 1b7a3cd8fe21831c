/*
 * These tests change settings on the screens below the account and compare three things: what the
 * screen shows, what the server keeps and, for some, what is left after a reload. `open` brings a
 * new member to a screen, and `preferenceOf` reads a stored value back from the server. The screen
 * changes before the server has answered, so stored values are polled for, and a prepared refusal
 * must bring the earlier choice back.
 */
import { expect, type Page } from '@playwright/test'
import { accessibilityFaults } from '../support/accessibility.ts'
import { contextOf, newMember, nextReply } from '../support/server.ts'
import type { MadeMember } from '../../server/testing/newMember.ts'
import { atHome, openWithSession } from '../support/session.ts'
import { test } from '../support/test.ts'
import { takesTouches } from '../support/touches.ts'

/**
 * Waits for the home screen before it sets the fragment, so that the app has finished starting
 * when it is sent to another screen.
 */
async function open(page: Page, member: MadeMember, address: string) {
  await openWithSession(page, member)
  await atHome(page)
  await page.evaluate((hash) => void (location.hash = hash), address)
}

/**
 * Asks the server, not the page, and gives undefined for a preference that isn't stored. Saving
 * runs on after a tap, so callers poll this instead of reading it once.
 */
async function preferenceOf(member: MadeMember, key: string) {
  const { userPreferences } = await contextOf(member)
  const all = userPreferences as { preference: string; value: string }[]
  return all.find(({ preference }) => preference === key)?.value
}

test('notifications are set by touch and keyboard, also offline; what is refused turns back', async ({
  page,
  context,
}) => {
  const member = await newMember()
  await open(page, member, '/app/account/notifications')
  await page.getByRole('radio', { name: 'In the evening, after 7' }).check()
  await expect.poll(() => preferenceOf(member, 'notification_timing')).toBe('after7')
  // `click` and not `check`, which would fail if the radio weren't on right afterwards: this one
  // first asks for a time.
  await page.getByRole('radio', { name: 'At a time I choose' }).click()
  await page.getByLabel('Choose a time').fill('21:30')
  await page.getByRole('button', { name: 'Confirm' }).click()
  // The option takes the chosen time as its name, with 21:30 written as 9:30 PM.
  await expect(page.getByRole('radio', { name: '9:30 PM' })).toBeChecked()
  expect(await accessibilityFaults(page)).toEqual([])

  const communities = page.getByRole('switch', { name: 'Community notifications' })
  // The refusal is for good, not a lost connection: the change isn't kept for later, and the
  // switch goes back to on.
  await nextReply('/account/preference', { to: member, status: 400 })
  await communities.press('Space')
  await expect(page.locator('.toast', { hasText: 'That change couldn’t be saved.' })).toBeVisible()
  await expect(communities).toBeChecked()

  await context.setOffline(true)
  const hours = page.getByLabel('End of the quiet time')
  // The hours can be set only once "Do not disturb" is on, so the order of the next two steps
  // matters.
  await expect(hours).toBeDisabled()
  await page.getByRole('switch', { name: 'Do not disturb' }).click()
  await hours.selectOption('6 AM')
  // Somebody who signs out now would lose it.
  await page.evaluate(() => void (location.hash = '/app/account'))
  // The changes made offline still wait on the phone, so signing out has to warn first. Cancelling
  // keeps them, and they are sent when the network is back.
  await page.getByRole('button', { name: 'Sign out' }).click()
  await expect(page.getByText('hasn’t reached your account yet')).toBeVisible()
  await page.getByRole('button', { name: 'Cancel' }).click()
  await page.goBack()
  await context.setOffline(false)
  // Start and end of the quiet time are stored together as hours from 0 to 23: 22 was not touched
  // here, and 6 is the 6 AM chosen above.
  await expect.poll(() => preferenceOf(member, 'notifications_dnd_window')).toBe('22,6')
  await page.reload()
  await expect(hours).toHaveValue('6')
})

test('a reminder is chosen on a phone that shows no notifications, which says so', async ({
  page,
  phone,
}) => {
  // Set before the app opens, so that it meets a phone without permission from the start.
  phone.notifications.allowed = false
  const member = await newMember()
  await open(page, member, '/app/account/notifications')
  await page.getByRole('radio', { name: 'In the evening, after 7' }).check()
  await expect(
    page.locator('.toast', { hasText: /please allow notifications in the settings/ }),
  ).toBeVisible()
  // The choice is saved all the same; the missing permission only adds the message.
  await expect.poll(() => preferenceOf(member, 'notification_timing')).toBe('after7')
})

test('the language changes at once, and with it what the server writes', async ({ page }) => {
  const member = await newMember()
  await open(page, member, '/app/account/languages')
  await page.getByRole('radio', { name: 'Français' }).check()
  await expect(page.getByRole('heading', { name: 'Votre langue', level: 1 })).toBeVisible()
  await expect(page.getByRole('status').filter({ hasText: 'Votre langue est enregistrée.' })).toBeVisible()
  await expect.poll(() => preferenceOf(member, 'preferred_locale')).toBe('fr')
  // This page has content from the server, so the French number shows that the server, too, goes
  // by the new language.
  await page.evaluate(() => void (location.hash = '/app/account/resources'))
  await expect(page.getByRole('link', { name: '3114' })).toBeVisible()
})

test('the time zone in force is in sight, and another one holds for the next request', async ({ page }) => {
  const member = await newMember({ preferences: { preferred_timezone: 'America/New_York' } })
  await open(page, member, '/app/account')
  // The underscore of the stored name is shown as a space: `America/New_York` reads "America/New
  // York".
  await page.getByRole('button', { name: 'Time zone America/New York' }).click()
  const zone = page.getByRole('radio', { name: 'America/New York' })
  // The list is long, so it has to open at the zone in force, without any scrolling by the test.
  await expect(zone).toBeInViewport()
  await expect(zone).toBeChecked()
  // Picks out the request that saves the zone, and starts waiting before the key is pressed so as
  // not to miss it.
  const request = page.waitForRequest((request) => !!request.postData()?.includes('preferred_timezone'))
  // In a group of radios the arrow key moves on and selects in one step, so the next zone of the
  // list is saved.
  await zone.press('ArrowDown')
  await expect.poll(() => preferenceOf(member, 'preferred_timezone')).toBe('America/Nipigon')
  // The request that saves the new zone must already carry it in its header, not the one before.
  expect((await request).headers().timezonelocale).toBe('America/Nipigon')
})

test('the knob follows the finger, the list serves keyboards, and a refusal takes them back', async ({
  page,
}) => {
  const member = await newMember()
  await open(page, member, '/app/account/discoverSettings')
  const steps = page.getByRole('combobox', { name: 'Playlists' })
  await expect(steps).toHaveValue('SOMETIMES')
  expect(await accessibilityFaults(page)).toEqual([])
  // The latest choice counts, though the reply to the one before comes late.
  await nextReply('/feed/prefs/playlist', { to: member, delay: 500 })
  await steps.selectOption('Never')
  await steps.selectOption('Often')
  // Longer than the delay of 500 ms, so the late reply to "Never" has arrived and had its chance
  // to overwrite "Often".
  await page.waitForTimeout(1000)
  await expect(steps).toHaveValue('OFTEN')

  const bar = page.locator('.discover-selector', { has: steps }).locator('canvas')
  await takesTouches(page)
  // The box is null for an element that isn't visible, hence the `!`.
  const { x, y, width, height } = (await bar.boundingBox())!
  await page.mouse.move(x + width * 0.72, y + height / 2)
  await page.mouse.down()
  await page.mouse.move(x + width * 0.4, y + height / 2)
  await expect(steps).toHaveValue('SOMETIMES')
  // The finger is now 50 pixels left of the bar: the knob still follows and stops at the lowest
  // step.
  await page.mouse.move(x - 50, y + height / 2)
  await expect(steps).toHaveValue('NEVER')
  // Prepared just before the release, since letting go is what sends the choice; the steps passed
  // on the way are only shown.
  await nextReply('/feed/prefs/playlist', { to: member, status: 500 })
  await page.mouse.up()
  await expect(page.locator('.toast', { hasText: 'That change couldn’t be saved.' })).toBeVisible()
  // Goes back to the last choice that was saved, not to a step passed during the drag.
  await expect(steps).toHaveValue('OFTEN')
  await page.reload()
  await expect(steps).toHaveValue('OFTEN')
})

test('another server is chosen with a sign-out, and holds', async ({ page }) => {
  await open(page, await newMember(), '/app/account/environments')
  await page.getByRole('radio', { name: 'QA', exact: true }).click()
  // Cancelling must leave the server in force, so the radio may not move before the question is
  // confirmed.
  await page.getByRole('alertdialog').getByRole('button', { name: 'Cancel' }).click()
  await expect(page.getByRole('radio', { name: 'LOCAL' })).toBeChecked()
  await page.getByRole('radio', { name: 'QA', exact: true }).click()
  await page.getByRole('alertdialog').getByRole('button', { name: 'Confirm' }).click()
  await expect(page.getByRole('button', { name: 'I have an account' })).toBeVisible()
  // The choice is kept in the browser's storage, where the sign-out must not wipe it.
  await expect.poll(() => page.evaluate(() => localStorage.env as string)).toBe('QA')
})

test('a background is fetched when it is chosen, and leaves the phone again', async ({ page }) => {
  const member = await newMember()
  await open(page, member, '/app/account/backgrounds')
  const place = page.getByRole('button', { name: 'Tropical' }).first()
  await place.click()
  await expect(place).toHaveAttribute('aria-pressed', 'true')
  await expect.poll(() => preferenceOf(member, 'background_video')).toBe('tropical')
  // Choosing a background sets its sound as well, stored as a preference of its own.
  await expect.poll(() => preferenceOf(member, 'bg_audio_src')).toBe('Ocean')
  expect(await accessibilityFaults(page)).toEqual([])

  await takesTouches(page)
  const { x, y, width, height } = (await place.boundingBox())!
  await page.mouse.move(x + width / 2, y + height / 2)
  await page.mouse.down()
  // Drags the tile to the left in three steps, so that the app sees a movement and not one jump.
  // That uncovers a button at the right edge, which the click 20 pixels from that edge hits.
  await page.mouse.move(x + 20, y + height / 2, { steps: 3 })
  await page.mouse.up()
  await page.mouse.click(x + width - 20, y + height / 2)
  await page.getByRole('alertdialog').getByRole('button', { name: 'Remove' }).click()
  // The background that was removed was the one in use, so the app falls back to "Waves" and saves
  // that too.
  await expect(page.getByRole('button', { name: 'Waves' })).toHaveAttribute('aria-pressed', 'true')
  await expect.poll(() => preferenceOf(member, 'background_video')).toBe('waves')

  // The file has left the phone, so choosing it again needs a new download, which this refusal can
  // reach.
  await nextReply('/media/backgroundVideoURL', { to: member, status: 500 })
  await place.click()
  await expect(page.getByText('The download didn’t work.').first()).toBeVisible()
})
