import { expect, type Page } from '@playwright/test'
import type { MadeMember } from '../../server/testing/newMember.ts'
import { accessibilityFaults } from '../support/accessibility.ts'
import { newMember, nextReply, server } from '../support/server.ts'
import { openWithSession } from '../support/session.ts'
import { test } from '../support/test.ts'

const DAY = 24 * 60 * 60 * 1000
const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true })
const chart = (page: Page) => page.getByRole('img', { name: 'Chart of your history' })
const rows = (page: Page) => page.locator('.day-row h3')

/** Steps of the mood scale, 0 is the best. */
async function noteMood({ session }: MadeMember, daysAgo: number, step: number) {
  const rating = { habitValueId: 100 + step, experiencedAt: Date.now() - daysAgo * DAY }
  const headers = { 'Content-Type': 'application/json', Session: session }
  await fetch(`${server}/app/habits/multiRecord`, {
    method: 'POST',
    headers,
    body: JSON.stringify([rating]),
  })
}

async function press(page: Page, key: string, times: number) {
  for (let time = 0; time < times; time++) await page.keyboard.press(key)
}

test('looks back: a day tells what it held, its mood can be changed and deleted', async ({ page }) => {
  const member = await newMember({ daysOld: 100 })
  await noteMood(member, 2, 2)
  await noteMood(member, 40, 5)
  await openWithSession(page, member)
  await page.getByRole('tab', { name: 'Me', exact: true }).click()
  await expect(page.getByText('Nothing here yet today')).toBeVisible()
  expect(await accessibilityFaults(page)).toEqual([])

  const { width } = (await chart(page).boundingBox())!
  await chart(page).click({ position: { x: (width * 4.5) / 7, y: 60 } })
  await expect(rows(page)).toHaveText(['Good'])

  await nextReply('/habits/multiUpdate', { to: member, status: 400 })
  await button(page, 'Options').click()
  await button(page, 'Edit').click()
  await page.getByRole('slider', { name: 'Your mood' }).focus()
  await press(page, 'ArrowLeft', 2)
  await button(page, 'Done').click()
  await button(page, 'OK, got it').click()
  await expect(rows(page)).toHaveText(['Good'])
  await button(page, 'Done').click()
  await expect(page.getByRole('dialog')).toBeHidden()
  await expect(rows(page)).toHaveText(['Great'])

  for (let weeks = 0; weeks < 3; weeks++) await button(page, 'Previous week').tap()
  await chart(page).focus()
  await press(page, 'PageUp', 2)
  await press(page, 'ArrowLeft', 3)
  await expect(rows(page)).toHaveText(['Bad'])
  await button(page, 'Options').click()
  await button(page, 'Delete').click()
  await page.getByRole('alertdialog').getByRole('button', { name: 'Delete' }).click()
  await expect(page.getByText('Nothing here for this day')).toBeVisible()
})

test('each tab has an address; a journey opens its day and is there on the way back', async ({ page }) => {
  await openWithSession(page, await newMember({ preferences: { completed_journey_intro_5: 'true' } }))
  await page.getByRole('tab', { name: 'Me', exact: true }).click()
  await button(page, 'Skills').click()
  await expect(page).toHaveURL(/tab=skills$/)
  await expect(page.getByText('Relaxing exercises for this level: 1 in all.')).toBeVisible()
  expect(await accessibilityFaults(page)).toEqual([])

  await button(page, 'Journeys').click()
  await expect(page.getByRole('progressbar')).toHaveAttribute('aria-valuetext', /^0 of \d+ complete$/)
  expect(await accessibilityFaults(page)).toEqual([])
  await page.getByRole('button', { name: 'Your mind means well' }).click()
  await expect(page).toHaveURL(/paths\/5\/days\/501/)
  await page.goBack()
  await expect(page).toHaveURL(/tab=journey$/)
  await expect(page.getByText('Your mind means well')).toBeVisible()
})
