import { expect, type Locator, type Page } from '@playwright/test'
import { accessibilityFaults } from '../support/accessibility.ts'
import { contextOf, newMember as makeMember, nextReply, requestsOf } from '../support/server.ts'
import { atHome, openWithSession } from '../support/session.ts'
import { test } from '../support/test.ts'
import { drag, takesTouches } from '../support/touches.ts'

const newMember = () => makeMember({ preferences: { completed_habits_intro: 'true' } })
const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true })
const row = (page: Page, name: string) => page.getByRole('listitem').filter({ hasText: name })
const names = (page: Page) => page.locator('.habit-row .words').allTextContents()
const heading = (page: Page, name: string) => page.getByRole('heading', { name, exact: true })

async function openHabits(page: Page) {
  await atHome(page)
  await page.goto('/#/app/habits')
  await expect(heading(page, 'Daily habits')).toBeVisible()
}

/** Takes the knob where it stands, as shares of the slider's width. */
async function slide(page: Page, habit: Locator, from: number, to: number) {
  await habit.scrollIntoViewIfNeeded()
  await takesTouches(page)
  const { x, y, width, height } = (await habit.locator('.health-selector').boundingBox())!
  await page.mouse.move(x + width * from, y + height / 2)
  await page.mouse.down()
  await page.mouse.move(x + width * to, y + height / 2, { steps: 4 })
  await page.mouse.up()
}

/** Value ids of a habit, as the server has them. */
async function kept(member: Awaited<ReturnType<typeof newMember>>, habitId: number) {
  const { habitContext } = (await contextOf(member)) as {
    habitContext: { habitData: { habitId: number; habitValueId: number }[] }
  }
  return habitContext.habitData
    .filter((entry) => entry.habitId === habitId)
    .map((entry) => entry.habitValueId)
}

test('a day is rated by finger and by keyboard, offline too; what the server refuses goes back', async ({
  page,
  context,
}) => {
  const member = await newMember()
  await openWithSession(page, member)
  await openHabits(page)
  expect(await accessibilityFaults(page)).toEqual([])
  const sleep = row(page, 'Sleep')
  await expect(sleep).toContainText('Not noted yet')
  await expect(button(page, 'Previous day')).toBeHidden()

  // Beside the knob nothing moves.
  await slide(page, sleep, 0.5, 0.9)
  await expect(sleep).toContainText('Not noted yet')
  // Nor does the knob when a thumb that begins on it scrolls the page.
  const { x, y, width, height } = (await sleep.locator('.health-selector').boundingBox())!
  await drag(page, [x + width * 0.05, y + height / 2], [30, -150])
  await expect(sleep).toContainText('Not noted yet')
  await drag(page, [x + width * 0.05, y + height / 2], [width * 0.3, -10])
  await expect(sleep).toContainText('3 hours')
  await slide(page, sleep, 0.33, 0.75)
  await expect(sleep).toContainText('9 hours')
  await expect(page.getByText('50% full')).toBeAttached()
  await page.getByRole('slider', { name: 'Exercise' }).press('ArrowRight')
  await expect(row(page, 'Exercise')).toContainText('0 minutes')
  await expect.poll(() => kept(member, 3)).toEqual([300])

  await nextReply('/habits/multiUpdate', { to: member, status: 400 })
  await slide(page, sleep, 0.757, 0.2)
  await expect(page.locator('.toast')).toContainText('This couldn’t be saved')
  await expect(sleep).toContainText('9 hours')

  await context.setOffline(true)
  await slide(page, sleep, 0.757, 0.62)
  await expect(sleep).toContainText('7 hours')
  await button(page, 'Make your own').click()
  await expect(page.getByText('Connect to the internet to change your list')).toBeVisible()
  await button(page, 'OK, got it').click()
  await context.setOffline(false)
  await expect.poll(() => kept(member, 2)).toEqual([207])
})

test('the list is the member’s own: habits are added, made, sorted, given goals and removed', async ({
  page,
}) => {
  const member = await newMember()
  await openWithSession(page, member)
  await openHabits(page)
  await button(page, 'Add a habit').click()
  expect(await accessibilityFaults(page)).toEqual([])
  await button(page, 'Water').click()
  await expect(row(page, 'Water')).toContainText('Not noted yet')

  await button(page, 'Make your own').click()
  await button(page, 'Done').click()
  await expect(page.getByText('Give your habit a name.')).toBeVisible()
  await expect(page.getByLabel('Name')).toBeFocused()
  await page.getByLabel('Name').fill('<b>Piano</b>')
  await button(page, 'Done').click()
  const choices = page.getByLabel('A possible choice')
  await expect(choices.first()).toBeFocused()
  await choices.nth(0).fill('No')
  await choices.nth(1).fill('A piece')
  expect(await accessibilityFaults(page)).toEqual([])
  // It is made, but not added: the next try goes on from there.
  await nextReply('/habits/account/add', { to: member, status: 500 })
  await button(page, 'Done').click()
  await button(page, 'OK, got it').click()
  await button(page, 'Done').click()
  await expect.poll(() => names(page)).toEqual(['Sleep', 'Exercise', 'Water', '<b>Piano</b>'])

  await button(page, 'Edit your habits and goals').click()
  expect(await accessibilityFaults(page)).toEqual([])
  await page.getByRole('slider', { name: 'Water' }).press('ArrowLeft')
  await expect(row(page, 'Water')).toContainText('5 glasses')
  await row(page, 'Water').getByRole('button', { name: 'Reorder' }).press('ArrowUp')
  await expect(row(page, 'Water').getByRole('button', { name: 'Reorder' })).toBeFocused()
  await button(page, 'Remove this habit: Sleep').click()
  await button(page, 'Remove').click()
  await expect.poll(() => names(page)).toEqual(['Water', 'Exercise', '<b>Piano</b>'])

  // All of it by taps alone.
  await button(page, 'Water: 5 glasses').tap()
  await button(page, '4 glasses').tap()
  await expect(row(page, 'Water')).toContainText('4 glasses')
  // A hand that trembles.
  const grip = (await row(page, 'Exercise').getByRole('button', { name: 'Reorder' }).boundingBox())!
  await drag(page, [grip.x + 22, grip.y + 22], [0, 6])
  await expect(button(page, 'Move up')).toBeFocused()
  await button(page, 'Move up').tap()
  await expect.poll(() => names(page)).toEqual(['Exercise', 'Water', '<b>Piano</b>'])
  await page.reload()
  await expect.poll(() => names(page)).toEqual(['Exercise', 'Water', '<b>Piano</b>'])
  const goals = await requestsOf(member, '/habits/account/updateGoal')
  expect(goals).toHaveLength(2)
})

test('a habit has a reminder once the phone has taken it, and no more when it is removed', async ({
  page,
  phone,
}) => {
  await openWithSession(page, await newMember())
  await openHabits(page)
  // Android answers in the digits of its own language.
  phone.pickedTime = '٢٠٣٠-٠١-٣١T٠٧:٣٠'
  const setReminder = async () => {
    await button(page, 'More options: Sleep').click()
    await button(page, 'Set a daily reminder').click()
  }
  phone.notifications.allowed = false
  await setReminder()
  await expect(page.locator('.toast')).toContainText('No reminder could be set')
  await expect(page.getByText('Has a daily reminder')).toHaveCount(0)

  phone.notifications.allowed = true
  await setReminder()
  await expect(page.locator('.toast')).toHaveText('Your reminder is set')
  await expect(row(page, 'Sleep')).toContainText('Has a daily reminder')
  await button(page, 'Reminders').click()
  await expect(button(page, 'Sleep (7:30 AM)')).toBeVisible()
  await button(page, 'Cancel').click()

  await button(page, 'More options: Sleep').click()
  await button(page, 'Remove this habit').click()
  await button(page, 'Remove').click()
  await expect(row(page, 'Sleep')).toHaveCount(0)
  await expect.poll(() => phone.notifications.reminders.size).toBe(0)
})

test.describe('on an iPhone', () => {
  test.use({ platform: 'ios' })

  test('a reminder shows as set, and ends, while a push waits in the notification centre', async ({
    page,
    phone,
  }) => {
    await openWithSession(page, await newMember())
    await openHabits(page)
    phone.notifications.waiting.push({ message: 'Ana has written' })
    phone.pickedTime = '2030-01-31T07:30'
    phone.notifications.allowed = false
    await button(page, 'More options: Sleep').click()
    await button(page, 'Set a daily reminder').click()
    await expect(page.locator('.toast')).toContainText('No reminder could be set')
    phone.notifications.allowed = true
    await button(page, 'More options: Sleep').click()
    await button(page, 'Set a daily reminder').click()
    await expect(row(page, 'Sleep')).toContainText('Has a daily reminder')
    await button(page, 'More options: Sleep').click()
    await button(page, 'Remove the daily reminder').click()
    await expect(row(page, 'Sleep')).not.toContainText('Has a daily reminder')
    expect(phone.notifications.reminders.size).toBe(0)
  })

  test('the health data that the member shares fills the last days', async ({ page, phone }) => {
    const night = new Date()
    night.setHours(0, 30, 0, 0)
    const end = new Date(+night + 7 * 60 * 60 * 1000)
    phone.health.samples = [
      {
        dataType: 'sleep',
        sleepState: 'asleep',
        value: 420,
        unit: 'minute',
        startDate: night.toISOString(),
        endDate: end.toISOString(),
      },
    ]
    await openWithSession(page, await newMember())
    await openHabits(page)
    await button(page, 'More options: Sleep').click()
    await button(page, 'Connect Apple Health').click()
    expect(await accessibilityFaults(page)).toEqual([])
    await button(page, 'OK, got it').click()
    await expect(row(page, 'Sleep')).toContainText('7 hours')
    // Once all of it is there, the menu has nothing to offer any more.
    await expect(async () => {
      await button(page, 'More options: Sleep').click()
      await expect(button(page, 'Add a note')).toBeVisible()
      const offers = await button(page, 'Connect Apple Health').count()
      await button(page, 'Cancel').click()
      expect(offers).toBe(0)
    }).toPass()
  })
})
