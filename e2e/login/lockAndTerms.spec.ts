import { expect, type Page } from '@playwright/test'
import { newMember, requestsOf, server } from '../support/server.ts'
import { atHome, leaveAndReturn, openWithSession } from '../support/session.ts'
import { test } from '../support/test.ts'

const lock = (page: Page) => page.getByRole('dialog', { name: 'Enter your passcode' })

test(
  'locks the app at the start and on every return, until the passcode is right',
  { tag: '@phone' },
  async ({ page }) => {
    const member = await newMember({ passcode: '0123', termsAccepted: false })
    await openWithSession(page, member)
    // The phone learns of the passcode with the first user context, and locks at once.
    await expect(lock(page)).toBeVisible()
    await page.keyboard.type('0123')
    await page.getByRole('button', { name: 'I understand' }).click()
    await atHome(page)

    await page.reload()
    await expect(lock(page)).toBeVisible()
    await page.keyboard.press('Escape')
    await page.keyboard.type('9876')
    await expect(page.getByRole('alert')).toContainText('don’t match')
    for (const digit of ['0', '1', '2', '3'])
      await page.getByRole('button', { name: digit, exact: true }).click()
    await expect(lock(page)).toBeHidden()
    await atHome(page)

    await leaveAndReturn(page)
    await expect(lock(page)).toBeVisible()
    await page.keyboard.type('01')
    await leaveAndReturn(page)
    await page.keyboard.type('23')
    await expect(lock(page)).toBeHidden()

    // Browsers show their picker above everything.
    await page.goto('/#/app/home/mood')
    await page.getByRole('button', { name: /^Right now/ }).click()
    await leaveAndReturn(page)
    await expect(lock(page)).toBeVisible()
    await page.keyboard.type('0123')
    await expect(lock(page)).toBeHidden()
  },
)

test('lets a member out who has forgotten the passcode', { tag: '@phone' }, async ({ page, context }) => {
  const member = await newMember({ passcode: '4711' })
  const mood = { habitValueId: 102, experiencedAt: Date.now(), notes: 'Nobody else may read this' }
  await fetch(`${server}/app/habits/multiRecord`, {
    method: 'POST',
    headers: { 'Content-Type': 'application/json', Session: member.session },
    body: JSON.stringify([mood]),
  })
  await openWithSession(page, member)
  await expect(lock(page)).toBeVisible()
  await page.keyboard.type('4711')
  await atHome(page)
  await page.getByRole('tab', { name: 'Me', exact: true }).click()
  await page.getByRole('button', { name: 'Good', exact: true }).click()
  await expect(page.getByText(mood.notes)).toBeVisible()
  await leaveAndReturn(page)
  const question = page.getByRole('alertdialog')
  await page.getByRole('button', { name: 'Forgot?' }).click()
  await question.getByRole('button', { name: 'Cancel' }).click()
  await expect(lock(page)).toBeVisible()
  await page.waitForLoadState('networkidle')
  await context.setOffline(true)
  await page.getByRole('button', { name: 'Forgot?' }).click()
  await question.getByRole('button', { name: 'Sign out' }).click()
  await expect(page.getByRole('button', { name: 'I have an account' })).toBeVisible()
  await expect(page.getByText(mood.notes)).toBeHidden()
})

test('asks for consent to new terms until it is given', async ({ page }) => {
  const member = await newMember({ termsAccepted: false })
  const terms = page.getByRole('dialog', { name: 'Our privacy terms have changed' })
  await openWithSession(page, member)
  await expect(terms).toBeVisible()
  await page.keyboard.press('Escape')
  await expect(terms).toBeHidden()
  await expect.poll(() => requestsOf(member, '/account/consent')).toEqual([])

  await page.reload()
  await terms.getByRole('button', { name: 'I understand' }).click()
  await expect(terms).toBeHidden()
  await expect.poll(() => requestsOf(member, '/account/consent')).toHaveLength(1)
  await page.reload()
  await atHome(page)
  await expect(terms).toBeHidden()
})

const calmReminder = {
  id: 1,
  title: 'Lunch break',
  notificationTime: '12:00',
  notificationId: 6000,
  activities: [{ id: 1, calmingActivityId: 1, name: 'Breathe slowly', ordinate: 1, active: true }],
}

test('a question of the system leaves the app open, and a refusal is final', async ({ page, phone }) => {
  const member = await newMember({
    passcode: '0123',
    preferences: { notification_timing: 'random', completed_rethink_intro: 'true' },
    context: { calmingStrategiesContext: { reminders: [calmReminder] } },
  })
  phone.notifications.willAllow = false
  await openWithSession(page, member)
  await expect(lock(page)).toBeVisible()
  await page.keyboard.type('0123')
  await atHome(page)
  await expect.poll(() => phone.notifications.allowed).toBe(false)

  await page.goto('/#/app/thoughts/list')
  await page.getByRole('button', { name: 'Journal.', exact: true }).click()
  await page.getByText('Speak', { exact: true }).click()
  await page.getByRole('button', { name: 'Start' }).click()
  await page.getByRole('button', { name: 'Record', exact: true }).click()
  await expect(page.getByRole('timer')).toHaveText(/^00:0[2-9]/)
  await leaveAndReturn(page)
  await page.keyboard.type('0123')
  await expect(page.getByRole('button', { name: 'Record', exact: true })).toBeVisible()
  const requests = phone.calls.filter(({ call }) => call.endsWith('requestPermissions'))
  expect(requests).toHaveLength(1)
})
