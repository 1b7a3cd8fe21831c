/*
 * These tests follow reminders to calm down across three places that must agree: the switch on the
 * screen, the phone's list of notifications and the server. The `phone` fixture plays the device:
 * it ends and restarts the app, cuts the network, withholds permission and moves the time of
 * notifications forward. `addReminder` stores a reminder on the server without the app, and
 * `remindersOf` reads back what the server keeps.
 */
import { expect, type Page } from '@playwright/test'
import type { CalmingStrategiesContext } from '../../www/js/clientservices/calmingStrategies/calmingReminder.ts'
import type { MadeMember } from '../../server/testing/newMember.ts'
import { accessibilityFaults } from '../support/accessibility.ts'
import { contextOf, newMember, nextReply, server } from '../support/server.ts'
import { openWithSession } from '../support/session.ts'
import { test } from '../support/test.ts'

/**
 * `exact` counts for names given as text; Playwright ignores it for a regular expression.
 */
const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name, exact: true })
const reminderSwitch = (page: Page) => page.getByRole('switch', { name: /^Reminder/ })

async function openTool(page: Page) {
  await page.getByRole('tab', { name: 'Explore' }).click()
  await button(page, 'Tools').click()
  await button(page, 'Calm reminders').click()
}

/** With one reminder, which is on. It is due in three hours. */
async function addReminder({ session }: MadeMember) {
  // Cuts the local time down to hours and minutes, so 14:05:09 becomes 14:05. Late in the evening
  // it runs past midnight: 22:30 gives 01:30, which is still three hours ahead.
  const notificationTime = new Date(Date.now() + 3 * 60 * 60 * 1000).toTimeString().slice(0, 5)
  const activities = [{ calmingActivityId: 1, active: true }]
  // A `notificationId` marks the reminder as on; switching it off below leaves null in its place.
  const reminder = { title: 'Lunch break', notificationTime, notificationId: 6000, activities }
  // Goes straight to the server with the member's session, so it has to be done before the app
  // opens and reads the reminders.
  await fetch(`${server}/app/account/calming/reminders`, {
    method: 'POST',
    headers: { 'Content-Type': 'application/json', Session: session },
    body: JSON.stringify(reminder),
  })
}

const remindersOf = async (member: MadeMember) =>
  ((await contextOf(member)).calmingStrategiesContext as CalmingStrategiesContext).reminders

test('what calms a member is chosen once, reminds every day, and is one touch away on a locked phone', async ({
  page: firstPage,
  phone,
}) => {
  test.slow()
  // Starting the app again gives a new page, which replaces this one; the old one is of no use
  // once the app has ended.
  let page = firstPage
  const member = await newMember()
  await openWithSession(page, member)
  await openTool(page)
  await button(page, 'Start').click()
  await button(page, 'That helps me').click()
  await button(page, 'Not for me').click()
  expect(await accessibilityFaults(page)).toEqual([])

  // The phone ends the app in the middle: it goes on there.
  await phone.hasStored()
  page = await phone.startApp()
  await openTool(page)
  await expect(page.getByRole('heading', { name: 'Let my muscles go' })).toBeVisible()
  // The two strategies judged before the app ended are not asked again. The back button leads to
  // the one before, and judging goes on from there.
  await phone.pressBack()
  await expect(page.getByRole('heading', { name: 'Use my five senses' })).toBeVisible()
  for (let left = 0; left < 4; left++) await button(page, 'Not for me').click()
  await button(page, 'That helps me').click()
  await button(page, 'Got it').click()
  await button(page, 'Yes, thanks').click()
  expect(await accessibilityFaults(page)).toEqual([])
  await page.getByLabel('Name').fill('Lunch break')
  await button(page, 'Save').click()
  await expect(page.getByText('We’ll remind you every day at 12:00 PM.')).toBeVisible()
  await button(page, 'OK, thanks').click()
  await expect(button(page, 'Calm reminders')).toBeVisible()
  // The phone takes the reminder after the screen has confirmed it, so its list is polled for.
  await expect.poll(() => [...phone.notifications.reminders.keys()]).toEqual([6000])

  await button(page, 'Calm reminders').click()
  expect(await accessibilityFaults(page)).toEqual([])
  await phone.hasStored()
  await phone.killApp()
  // A full day passes at whatever hour the test runs, so the daily reminder has come up and can be
  // tapped while the app is not running.
  await phone.notifications.waitUntil(new Date(Date.now() + 24 * 60 * 60 * 1000))
  await phone.notifications.tapReminder(6000)
  page = await phone.startApp()
  await expect(page.getByRole('heading', { name: 'What would feel good right now?' })).toBeVisible()
  expect(await accessibilityFaults(page)).toEqual([])
  await button(page, 'Talk to somebody').click()
  await button(page, 'OK, thanks').click()
  await button(page, 'Breathe slowly').click()
  await expect(page.getByRole('heading', { name: 'Slow breaths' }).first()).toBeVisible()
})

test('a switch shows what the phone holds: also offline, and when the server refuses it', async ({
  page,
  phone,
}) => {
  const member = await newMember()
  await addReminder(member)
  await openWithSession(page, member)
  await openTool(page)
  // A function, so that polling counts the phone's reminders anew at each try.
  const held = () => phone.notifications.reminders.size
  await expect.poll(held).toBe(1)
  // The server gave the id when it stored the reminder, and the address of the prepared refusal
  // needs it.
  const { id } = (await remindersOf(member))[0]!
  await nextReply(`/account/calming/reminders/${id}`, { to: member, status: 400 })
  await reminderSwitch(page).click()
  await expect(page.getByText('That didn’t work. Please try again.').first()).toBeVisible()
  // A refusal puts both back: the switch is on again, and the phone still holds the reminder.
  await expect(reminderSwitch(page)).toBeChecked()
  await expect.poll(held).toBe(1)

  await phone.setOnline(false)
  await reminderSwitch(page).click()
  // Without a network the phone lets go of the reminder at once. The server learns of it only
  // after the connection is back, which the null below shows.
  await expect.poll(held).toBe(0)
  await expect(reminderSwitch(page)).not.toBeChecked()
  await phone.setOnline(true)
  await expect.poll(async () => (await remindersOf(member))[0]!.notificationId).toBeNull()

  phone.notifications.allowed = false
  await reminderSwitch(page).click()
  await expect(
    page.locator('.toast', { hasText: /please allow notifications in the settings/ }),
  ).toBeVisible()
  await expect(reminderSwitch(page)).not.toBeChecked()
  phone.notifications.allowed = true
  // Leaving and returning stands for a visit to the phone's settings. The app then completes the
  // earlier wish by itself: the switch goes on without another tap.
  await phone.leaveApp()
  await phone.returnToApp()
  await expect(reminderSwitch(page)).toBeChecked()
  await expect.poll(held).toBe(1)
  const { late, shown } = phone.notifications
  await phone.notifications.waitUntil(new Date(Date.now() + 24 * 60 * 60 * 1000))
  await phone.leaveApp()
  await phone.returnToApp()
  // A day on, the reminder has come up. Returning to the app must clear it away and leave none
  // overdue.
  await expect.poll(() => [late.size, shown.size]).toEqual([0, 0])

  await button(page, 'Edit Lunch break').click()
  // Saving is possible only once something has been changed.
  await expect(button(page, 'Save')).toBeDisabled()
  await page.getByLabel('Name').fill('Tea break')
  // Takes away the reminder's one activity, since a second tap on a chosen option releases it.
  await page.getByRole('option', { name: 'Breathe slowly' }).click()
  await nextReply(`/account/calming/reminders/${id}`, { to: member, status: 500 })
  await button(page, 'Save').click()
  await button(page, 'OK, got it').click()
  // After the failed save the form stays open with what was typed, so pressing the button again is
  // all it takes.
  await expect(page.getByLabel('Name')).toHaveValue('Tea break')
  await button(page, 'Save').click()
  // Nothing is left to be reminded of.
  await expect(reminderSwitch(page)).toBeDisabled()
})
