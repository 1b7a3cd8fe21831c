import { expect, type Page } from '@playwright/test'
import type { HabitContext } from '../../www/js/clientservices/habits/habit.ts'
import type { MadeMember } from '../../server/testing/newMember.ts'
import { accessibilityFaults } from '../support/accessibility.ts'
import { contextOf, newMember, nextReply } from '../support/server.ts'
import { openWithSession } from '../support/session.ts'
import { test } from '../support/test.ts'
import { takesTouches } from '../support/touches.ts'

const DAY = 24 * 60 * 60 * 1000
const ring = (page: Page) => page.getByRole('slider', { name: 'Your mood' })
const note = (page: Page) => page.getByRole('textbox', { name: 'What’s going on?' })
const done = (page: Page) => page.getByRole('button', { name: 'Done' })
const chosen = (page: Page, mood: string) =>
  expect(ring(page)).toHaveAttribute('aria-valuetext', new RegExp(`${mood}$`))

/** As the server has them, the newest first. */
async function moodsOf(member: MadeMember) {
  const { habitData = [], habitValues = [] } = (await contextOf(member)).habitContext as HabitContext
  const feelings = habitValues[0]!.habitSubValues!
  return habitData.map(({ valueString, habitDataNotes, habitSubValueIds = [], experiencedAt }) => ({
    mood: valueString,
    note: habitDataNotes?.notes,
    feelings: habitSubValueIds.map((id) => feelings.find((feeling) => feeling.id === id)?.valueString),
    daysAgo: Math.round((Date.now() - Number(experiencedAt)) / DAY),
  }))
}

test('on a turned phone the ring stays under the finger that touches it, with what saves beside it', async ({
  page,
}) => {
  await page.setViewportSize({ width: 844, height: 390 })
  await openWithSession(page, await newMember(), { asksForMood: true })
  const before = (await page.locator('.ring').boundingBox())!
  await takesTouches(page)
  await page.touchscreen.tap(before.x + 10, before.y + before.height / 2)
  await chosen(page, 'Bad')
  await expect(done(page)).toBeInViewport({ ratio: 1 })
  expect(await page.locator('.ring').boundingBox()).toEqual(before)
})

test('Home asks for the mood first, and what is told stands once though the reply gets lost', async ({
  page,
}) => {
  const member = await newMember()
  await openWithSession(page, member, { asksForMood: true })
  await expect(page.getByRole('tablist')).toBeHidden()

  const box = (await page.locator('.ring').boundingBox())!
  await takesTouches(page)
  const at = (x: number, y: number) => [box.x + box.width * x, box.y + box.height * y] as const
  await page.touchscreen.tap(...at(0.95, 0.5))
  await chosen(page, 'Very good')
  await page.mouse.move(...at(0.9, 0.5))
  await page.mouse.down()
  await page.mouse.move(...at(0.5, 0.95), { steps: 5 })
  await page.mouse.up()
  await chosen(page, 'Okay')

  await page.getByRole('button', { name: 'Add feelings' }).click()
  const feelings = page.getByRole('dialog', { name: 'Feelings' })
  await feelings.getByRole('searchbox').fill('calm')
  await feelings.getByRole('button', { name: 'Calm', exact: true }).click()
  await feelings.getByRole('searchbox').fill('zesty')
  await feelings.getByRole('button', { name: 'Add “zesty”' }).click()
  await expect(feelings.getByRole('button', { name: 'Remove zesty' })).toBeVisible()
  expect(await accessibilityFaults(page, '[role=dialog]')).toEqual([])
  await feelings.getByRole('button', { name: 'Done' }).click()
  await note(page).fill('Up <4 h, #Zesty and #awake')
  await expect(page.getByRole('button', { name: 'calm, zesty, awake' })).toBeVisible()
  expect(await accessibilityFaults(page)).toEqual([])

  await nextReply('/habits/multiRecord', { to: member, lost: 'reply' })
  await done(page).click()
  await expect(
    page.locator('[aria-live=polite]').filter({ hasText: /Glad to hear it|Got it|Thank you/ }),
  ).toBeVisible()
  await page.reload()
  await expect(page.getByRole('tablist')).toBeVisible()
  const told = { mood: 'Okay', note: 'Up <4 h, #Zesty and #awake', feelings: ['zesty', 'Calm', 'awake'] }
  await expect.poll(() => moodsOf(member)).toEqual([{ ...told, daysAgo: 0 }])
})

test('a mood of an earlier day waits for the network; one that is refused stays on the screen', async ({
  page,
  context,
}) => {
  const member = await newMember({ daysOld: 30 })
  await openWithSession(page, member)
  await page.getByRole('tab').first().waitFor()
  await page.goto('/#/app/home/mood')
  await page.getByRole('button', { name: 'Right now' }).click()
  const picked = new Date(Date.now() - 3 * DAY)
  picked.setMinutes(picked.getMinutes() - picked.getTimezoneOffset())
  await page.getByLabel('Choose a day and a time').fill(picked.toISOString().slice(0, 16))
  await page.getByRole('button', { name: 'Confirm' }).click()

  await done(page).click()
  await ring(page).focus()
  for (let step = 0; step < 6; step++) await page.keyboard.press('ArrowRight')
  await chosen(page, 'Bad')
  await page.getByRole('textbox').fill('Rain all day')
  await nextReply('/habits/multiRecord', { to: member, status: 400 })
  await done(page).click()
  await page.getByRole('button', { name: 'OK, got it' }).click()
  await expect(page.getByRole('textbox')).toHaveValue('Rain all day')

  await context.setOffline(true)
  await page.getByRole('button', { name: 'Add feelings' }).click()
  await page.getByRole('button', { name: 'OK, got it' }).click()
  await page.getByRole('button', { name: 'Cancel' }).click()
  await page.getByRole('alertdialog').getByRole('button', { name: 'Stay here' }).click()
  await done(page).click()
  await expect(page).toHaveURL(/home$/)
  await expect.poll(() => moodsOf(member)).toEqual([])
  await context.setOffline(false)
  await expect
    .poll(() => moodsOf(member))
    .toEqual([{ mood: 'Bad', note: 'Rain all day', feelings: [], daysAgo: 3 }])
})
