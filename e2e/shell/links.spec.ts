import { expect, type Page } from '@playwright/test'
import { newMember, sendPush } from '../support/server.ts'
import { atHome, leaveAndReturn, openWithSession, signOut } from '../support/session.ts'
import { test } from '../support/test.ts'

const heading = (page: Page) => page.getByRole('heading', { level: 1 })
/** The tools do not introduce themselves any more. */
const introduced = {
  completed_goals_intro: 'true',
  completed_habits_intro: 'true',
  completed_relax_intro: 'true',
}

test('a push finds the phone of a member, leads to its screen when tapped, and stops at the sign-out', async ({
  page,
  phone,
}) => {
  const member = await newMember({ preferences: { ...introduced, notification_timing: '09:00' } })
  await openWithSession(page, member)
  await atHome(page)
  const push = { message: 'Ana has written', extras: { url: '/app/habits', refresh: 'true' } }
  await expect.poll(() => sendPush(member, push)).toHaveLength(1)
  expect(await sendPush(member, push)).toEqual([phone.notifications.token])

  await phone.notifications.receivePush(push)
  await expect(page.locator('.toast', { hasText: 'New message: Ana has written' })).toBeVisible()
  await expect(page).toHaveURL(/home$/)

  await phone.killApp()
  await phone.notifications.tapPush(push)
  const started = await phone.startApp()
  await expect(started).toHaveURL(/habits$/)
  await started.getByRole('button', { name: 'Go back' }).click()
  await expect(started).toHaveURL(/home$/)
  await phone.notifications.receivePush(push)
  await signOut(started)
  await expect(started.getByRole('button', { name: 'I have an account' })).toBeVisible()
  // At once, before its time is up.
  expect(await started.locator('.toast').count()).toBe(0)
  await expect.poll(() => sendPush(member, push)).toEqual([])
})

test('what arrives waits behind the passcode lock, and a hostile one does nothing', async ({
  page,
  phone,
}) => {
  await openWithSession(page, await newMember({ passcode: '0123', preferences: introduced }))
  await atHome(page)
  // Once it locks, the phone keeps the passcode.
  await leaveAndReturn(page)
  await expect(page.getByRole('dialog', { name: 'Enter your passcode' })).toBeVisible()
  await phone.killApp()
  await phone.openLink('hollbrin:/goals')
  const started = await phone.startApp()
  const keys = started.getByRole('dialog')
  await expect(keys).toBeVisible()
  await phone.notifications.receivePush({ message: 'Ana has written' })
  for (const digit of '0123') {
    await expect(started).toHaveURL(/home$/)
    await expect(started.locator('.toast')).toHaveCount(0)
    await keys.getByRole('button', { name: digit, exact: true }).click()
  }
  await expect(started.locator('.toast', { hasText: 'Ana has written' })).toBeVisible()
  await expect(started).toHaveURL(/goals$/)
  await expect(heading(started)).toBeFocused()

  for (const address of ['/login?showDataDisclaimer=true', 'javascript:document.body.remove()', '/nowhere']) {
    await phone.openLink(`hollbrin:${address}`)
  }
  await phone.notifications.tapPush({ extras: { function: 'signOut' } })
  await phone.notifications.tapPush({ extras: { event: 'loginRequired' } })
  await phone.openLink('hollbrin:/relax')
  await expect(started).toHaveURL(/relax$/)
})
