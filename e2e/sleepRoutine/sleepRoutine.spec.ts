/*
 * Follows sleep routines from the first question to deletion, in the page, on the server and in
 * the reminders of a simulated phone. The first test builds its routine by hand, while the other
 * two have `saveRoutine` post one before the app opens, so that the app finds it on its start.
 * `routinesOf` asks the server itself and thereby tells what was really saved, whatever the screen
 * shows. Wherever a page is reloaded or the app killed with changes pending, the test first waits
 * until they are stored, as the memory of the page is lost.
 */
import { expect, type Page } from '@playwright/test'
import type {
  SleepRoutine,
  SleepRoutineContext,
} from '../../www/js/clientservices/sleepRoutine/sleepRoutine.ts'
import { accessibilityFaults } from '../support/accessibility.ts'
import { contextOf, newMember, server } from '../support/server.ts'
import { hasStoredDraft, openWithSession } from '../support/session.ts'
import { test } from '../support/test.ts'

type Member = Awaited<ReturnType<typeof newMember>>

/**
 * A text must match the whole name, upper and lower case included; for a regular expression,
 * Playwright ignores `exact`.
 */
const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name, exact: true })
const heading = (page: Page, name: string) => page.getByRole('heading', { name })
const routinesOf = async (member: Member) =>
  ((await contextOf(member)).sleepRoutineContext as SleepRoutineContext).routines

/** What the server proposes, as another phone of the member would save it. */
async function saveRoutine(member: Member, changes: Partial<SleepRoutine> = {}) {
  const { defaultCategories: categories } = (await contextOf(member))
    .sleepRoutineContext as SleepRoutineContext
  // The reminder comes 30 minutes before bed time, 21:30 for 22:00. The reminder test looks for
  // the number 7000 on the phone, so the two must stay the same.
  const times = { bedTime: '22:00', remindEarly: true, notificationTime: '21:30', notificationId: 7000 }
  // `changes` is spread last, so a field given by the caller wins over the values proposed here.
  await fetch(`${server}/app/account/sleepRoutines/routines`, {
    method: 'POST',
    headers: { 'Content-Type': 'application/json', Session: member.session },
    body: JSON.stringify({ title: 'Weekdays', ...times, categories, ...changes }),
  })
}

async function openTool(page: Page) {
  await page.getByRole('tab', { name: 'Explore' }).click()
  await button(page, 'Tools').click()
  await button(page, 'Sleep routine').click()
}

test('four questions make a routine, which leads through the evening, and is changed and deleted', async ({
  page,
}) => {
  test.slow()
  const title = page.getByLabel('Name')
  const member = await newMember()
  await openWithSession(page, member)
  await openTool(page)
  await button(page, 'Start').click()
  expect(await accessibilityFaults(page)).toEqual([])
  await button(page, 'Continue').click()
  await page.getByRole('option', { name: 'No, my room is fine' }).click()
  await page.getByRole('option', { name: 'Note what tomorrow brings' }).click()
  await button(page, 'Continue').click()
  await page.getByRole('option', { name: 'Breathe deeply' }).click()
  await button(page, 'Go back').click()
  // The question is asked anew.
  await button(page, 'Skip').click()
  await page.getByRole('option', { name: 'Breathe deeply' }).click()
  // Tapped twice: the second tap chooses nothing on the next screen.
  const { x, y } = (await button(page, 'Done').boundingBox())!
  await button(page, 'Done').click()
  // The next screen must be there before its animation is held, or the second tap could still meet
  // the former one.
  await title.waitFor()
  // However slow the machine is, the tap comes while that screen rests.
  const pause = await page.addStyleTag({
    content: '.screen.shown:not([data-motion]) { animation-duration: 60s !important }',
  })
  // Bare coordinates, because the locator of “Done” would look for the button anew. The place was
  // measured before the first tap: 50 pixels right and 20 down from the button's corner.
  await page.mouse.click(x + 50, y + 20)
  await pause.evaluate((style: HTMLStyleElement) => style.remove())
  // Exactly one chosen option, the one from before, proves that the second tap has chosen nothing
  // here.
  await expect(page.getByRole('option', { selected: true })).toHaveText(['Breathe deeply'])
  await page.getByRole('option', { name: 'Note what tomorrow brings' }).click()
  await title.fill('')
  await expect(button(page, 'Save')).toBeDisabled()
  await title.fill('Weekdays')
  expect(await accessibilityFaults(page)).toEqual([])

  // The app ends in the middle: it goes on there.
  await hasStoredDraft(page, 'Weekdays')
  // Leaving for another address and coming back makes the app start from nothing but what it has
  // stored.
  await page.goto('/empty')
  await page.goto('/')
  await openTool(page)
  await button(page, 'Start').click()
  await expect(title).toHaveValue('Weekdays')
  // The texts are compared in the order of the screen, not of the choosing: “Breathe deeply” was
  // chosen first and still stands second.
  await expect(page.getByRole('option', { selected: true })).toHaveText([/^Note/, 'Breathe deeply'])
  await button(page, 'Save').click()
  await expect(page.getByText('Your evening begins at 9:30 PM.')).toBeVisible()
  await button(page, 'OK, got it').click()

  await button(page, 'Sleep routine').click()
  expect(await accessibilityFaults(page)).toEqual([])
  await button(page, 'Begin “Weekdays”').click()
  await button(page, 'Let’s begin').click()
  await expect(heading(page, 'Have you written down what’s on for tomorrow?')).toBeVisible()
  await button(page, 'Not yet').click()
  await button(page, 'Done').click()
  await button(page, 'Yes').click()
  expect(await accessibilityFaults(page)).toEqual([])
  await button(page, 'Help me relax').click()
  await button(page, 'Breathe deeply').click()
  await expect(heading(page, 'Time to relax')).toBeVisible()
  await button(page, 'OK, got it').click()
  await expect(heading(page, 'Deep breathing')).toBeVisible()
  await button(page, 'Go back').click()
  await button(page, 'I’m sleepy').click()
  await button(page, 'Good night').click()

  await button(page, 'Edit Weekdays').click()
  // Nothing has been changed yet, so there is nothing to save; the switch below makes the
  // difference.
  await expect(button(page, 'Save')).toBeDisabled()
  await page.getByRole('switch', { name: 'Remind me 30 minutes before' }).click()
  await button(page, 'Save').click()
  // Without the reminder the bed time itself is shown, half an hour after the 9:30 PM at which the
  // evening began before.
  await expect(page.getByText('10:00 PM')).toBeVisible()
  await button(page, 'Edit Weekdays').click()
  await button(page, 'Delete this routine').click()
  await button(page, 'Delete routine').click()
  await expect(page.getByText('You don’t have a routine yet.')).toBeVisible()
  // The screen may be ahead of the server, so the server is asked until its list is empty.
  await expect.poll(() => routinesOf(member)).toEqual([])
})

test('a reminder follows its switch, also without a network, and leads from the locked phone to its routine', async ({
  page,
  phone,
}) => {
  const member = await newMember()
  await saveRoutine(member)
  await openWithSession(page, member)
  const { reminders } = phone.notifications
  // The app has made this from the routine on the server: '21:30' becomes hour 21 and minute 30.
  await expect.poll(() => reminders.get(7000)?.schedule?.on).toEqual({ hour: 21, minute: 30 })
  await openTool(page)
  const remindsMe = page.getByRole('switch')
  await expect(remindsMe).toBeChecked()
  await phone.setOnline(false)
  await remindsMe.click()
  await expect(remindsMe).not.toBeChecked()
  await expect.poll(() => reminders.size).toBe(0)
  await remindsMe.click()
  await expect.poll(() => reminders.size).toBe(1)
  // Both turns of the switch happened without a network. They have to be on the phone before the
  // app is killed.
  await phone.hasStored()

  await phone.killApp()
  // Whatever the hour of the test, a daily reminder comes once within the next 24 hours: at 22:00,
  // the one for 21:30 is still 23 and a half hours away.
  await phone.notifications.waitUntil(new Date(Date.now() + 24 * 3_600_000))
  // The number is read from the phone, so it does not matter whether turning the switch on again
  // has kept 7000.
  await phone.notifications.tapReminder([...reminders.keys()][0]!)
  await phone.setOnline(true)
  // The killed app's `page` is of no more use; from here on the helpers get the new one.
  const restarted = await phone.startApp()
  await expect(restarted.getByText('Weekdays')).toBeVisible()
  await button(restarted, 'Let’s begin').click()
  await button(restarted, 'Yes').click()
  await button(restarted, 'Yes').click()
  await button(restarted, 'I’m sleepy').click()
  await button(restarted, 'Good night').click()
  await expect(restarted.getByRole('tab', { name: 'Home', selected: true })).toBeVisible()
})

test('a reload while a routine is edited comes back to that routine', async ({ page }) => {
  const member = await newMember()
  await saveRoutine(member)
  await openWithSession(page, member)
  await openTool(page)
  await button(page, 'Edit Weekdays').click()
  const title = page.getByLabel('Name')
  await expect(title).toHaveValue('Weekdays')
  // Nothing has been typed yet, so this reload must find the routine without any change of the
  // member's. The second reload below has to bring back the unsaved title too.
  await page.reload()
  await expect(title).toHaveValue('Weekdays')
  await title.fill('Weeknights')
  await hasStoredDraft(page, 'Weeknights')
  await page.reload()
  await expect(title).toHaveValue('Weeknights')
  await button(page, 'Save').click()
  await expect(button(page, 'Save')).toBeDisabled()
  // One title in the list also shows that the routine was changed in place and not saved a second
  // time beside the old one.
  await expect
    .poll(async () => (await routinesOf(member)).map((routine) => routine.title))
    .toEqual(['Weeknights'])
  await button(page, 'Delete this routine').click()
  await button(page, 'Delete routine').click()
  await expect(button(page, 'Start')).toBeVisible()
})
