import { expect, type Page } from '@playwright/test'
import type { Appointment } from '../../www/js/clientservices/careTeam/careTeam.ts'
import type { MadeMember } from '../../server/testing/newMember.ts'
import { accessibilityFaults } from '../support/accessibility.ts'
import { contextOf, newMember } from '../support/server.ts'
import { atHome, hasStoredDraft, openWithSession } from '../support/session.ts'
import { test } from '../support/test.ts'

async function bookedBy(member: MadeMember) {
  const { appointmentContext } = (await contextOf(member)) as {
    appointmentContext: { appointments: Appointment[] }
  }
  return appointmentContext.appointments
}

async function start(page: Page) {
  const member = await newMember()
  // A browser has no lock screen: accounts with health information stay out of it otherwise.
  await page.addInitScript(() => Object.assign(globalThis, { webDebug: true }))
  await openWithSession(page, member)
  await atHome(page)
  await page.getByRole('button', { name: 'Therapy from home' }).click()
  await expect(page.getByRole('heading', { name: 'Talk to someone who fits you' })).toBeVisible()
  return member
}

const tap = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).click()

async function answerQuestion(page: Page, answer: string) {
  await tap(page, 'Get started')
  await tap(page, 'Begin')
  await page.getByRole('option', { name: answer }).click()
}

async function tellHealthPlan(page: Page) {
  await page.getByRole('searchbox', { name: 'Search for your health plan' }).fill('bluebell fam')
  await tap(page, 'Bluebell Family Plan')
  const entries = {
    'Member ID': 'BF-2231',
    'First name': 'Robin',
    'Last name': 'Meadows',
    'Date of birth': '05011990',
    Phone: '5035550142',
    'Street and number': '12 River Road',
    City: 'Portland',
    'ZIP code': '97201',
  }
  for (const [label, text] of Object.entries(entries))
    await page.getByLabel(label, { exact: true }).fill(text)
  await page.getByLabel('Gender', { exact: true }).selectOption({ index: 1 })
  await tap(page, 'Next')
}

test('whoever wants help finds a person and a time, and can look again later @phone', async ({ page }) => {
  const member = await start(page)
  expect(await accessibilityFaults(page)).toEqual([])
  await answerQuestion(page, 'None of these')
  await tap(page, 'Continue')

  const state = page.getByLabel('State', { exact: true })
  await state.selectOption('Wyoming')
  await tap(page, 'Next')
  await expect(page.getByText('We don’t have therapists in Wyoming yet.')).toBeVisible()
  await tap(page, 'No, thanks')
  await expect(state).toHaveValue('WY')
  await state.selectOption('Oregon')
  expect(await accessibilityFaults(page)).toEqual([])
  await tap(page, 'Next')
  await tellHealthPlan(page)

  await expect(page.getByLabel('English')).toBeChecked()
  await page.getByLabel('Sleep').check()
  expect(await accessibilityFaults(page)).toEqual([])
  await tap(page, 'Next')
  const people = page.getByRole('listitem').filter({ hasText: 'Match' })
  await expect(people.first()).toContainText('100%')
  // The next page follows as the end comes near.
  await people.last().scrollIntoViewIfNeeded()
  await expect.poll(() => people.count()).toBeGreaterThan(8)
  expect(await accessibilityFaults(page)).toEqual([])

  // The journeys run side by side, and the faster one would get the time.
  await people
    .nth(test.info().project.name === 'phone' ? 0 : 1)
    .getByRole('button')
    .click()
  await tap(page, 'See free times')
  await tap(page, 'Next week')
  await page.getByRole('group', { name: 'Choose a time' }).getByRole('radio').first().check()
  await tap(page, 'Book this time')
  await expect(page.getByRole('dialog', { name: 'Agreements' })).toBeVisible()
  for (const toggle of await page.getByRole('switch').all()) await toggle.click()
  await page.getByRole('textbox', { name: 'Sign with your full name' }).fill('Robin Meadows')
  await tap(page, 'Continue')
  const choice = page.getByRole('dialog', { name: 'May messages mention your health?' })
  await choice.getByRole('button', { name: 'Continue' }).click()
  await expect(page.getByRole('heading', { name: 'Your session is booked' })).toBeVisible()
  await tap(page, 'OK, got it')
  await atHome(page)
  expect(await bookedBy(member)).toHaveLength(1)

  // Second thoughts are fine.
  await page.getByRole('tab', { name: 'Care team' }).click()
  await tap(page, 'Change the time')
  await tap(page, 'Cancel this session')
  await page.getByRole('alertdialog').getByRole('button', { name: 'Cancel session' }).click()
  await expect.poll(() => bookedBy(member)).toEqual([])
  await page.getByRole('tab', { name: 'Home' }).click()

  await tap(page, 'Therapy from home')
  await expect(page.getByRole('dialog').getByRole('button', { name: 'Get started' })).toBeVisible()
  await page.keyboard.press('Escape')
  await atHome(page)
})

test('whoever is in danger is led to help, without a network too', async ({ page, context }) => {
  await start(page)
  await answerQuestion(page, 'I have been thinking about ending my life.')
  await context.setOffline(true)
  await tap(page, 'Continue')
  await expect(page.getByRole('heading', { name: 'Let’s get you help now' })).toBeVisible()
  await expect(page.getByRole('link', { name: '1-800-273-8255' })).toHaveAttribute('href', /^tel:/)
  expect(await accessibilityFaults(page)).toEqual([])
  await tap(page, 'OK, got it')
  await atHome(page)
})

test('what was answered is still there after the end of the app', async ({ page }) => {
  await start(page)
  await answerQuestion(page, 'None of these')
  await tap(page, 'Continue')
  await page.getByLabel('State', { exact: true }).selectOption('Oregon')
  await hasStoredDraft(page, '"OR"')
  await page.reload()
  // The address names a step in the middle: the way begins at its first page.
  await answerQuestion(page, 'None of these')
  await tap(page, 'Continue')
  await expect(page.getByLabel('State', { exact: true })).toHaveValue('OR')
})
