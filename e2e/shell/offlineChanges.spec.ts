import { expect, type Page } from '@playwright/test'
import type { MadeMember } from '../../server/testing/newMember.ts'
import { phoneOf } from '../support/phone.ts'
import { newMember, nextReply, requestsOf } from '../support/server.ts'
import { atHome, leaveAndReturn, openWithSession } from '../support/session.ts'
import { test } from '../support/test.ts'

/** The app notes as a preference that the member has dismissed a notice. */
async function openWithNotice(page: Page) {
  const systemNotification = { id: 12, type: 'INFO', htmlHeading: 'New walks', htmlBody: '' }
  const member = await newMember({
    preferences: { preferred_locale: 'en_US' },
    context: { userNotification: { systemNotification } },
  })
  await openWithSession(page, member)
  await expect(notice(page)).toBeVisible()
  // Home has noted that it was seen today.
  await expect.poll(() => requestsOf(member, '/account/preference')).not.toHaveLength(0)
  return member
}

const notice = (page: Page) => page.getByRole('dialog', { name: 'New walks' })
const dismiss = (page: Page) => notice(page).getByRole('button', { name: 'OK, got it' }).click()

/** What the server has answered to it. */
async function answersOf(member: MadeMember) {
  const changes = await requestsOf(member, '/account/preference')
  const isNotice = ({ body }: (typeof changes)[0]) =>
    JSON.stringify(body).includes('last_read_system_notification')
  return changes.filter(isNotice).map(({ status }) => status)
}

async function setOnline(page: Page, isOnline: boolean) {
  const phone = phoneOf(page)
  await (phone ? phone.setOnline(isOnline) : page.context().setOffline(!isOnline))
}

test(
  'brings a change made offline to the server, though the session had ended meanwhile',
  { tag: '@phone' },
  async ({ page }) => {
    const member = await openWithNotice(page)
    await setOnline(page, false)
    await dismiss(page)
    await nextReply('/account/preference', { to: member, session: 'ended' })
    await setOnline(page, true)

    const signIn = page.getByRole('button', { name: 'I have an account' })
    await expect(signIn).toBeVisible()
    await page.reload()
    await signIn.click()
    await page.getByLabel('Email').fill(member.email)
    await page.getByLabel('Password', { exact: true }).fill(member.password)
    await page.keyboard.press('Enter')
    await atHome(page)
    // Whichever change met the end of the session, this one has arrived.
    await expect.poll(async () => (await answersOf(member)).at(-1)).toBe(204)
    await expect(notice(page)).toBeHidden()
  },
)

test('refreshes on the way back, though the server always fails over a change', async ({ page }) => {
  const member = await openWithNotice(page)
  await nextReply('/account/preference', { to: member, status: 500, times: 100 })
  await dismiss(page)
  // The app tries again by itself, too.
  const tries = async () => (await answersOf(member)).length
  for (const least of [1, 2]) {
    await expect.poll(tries).toBeGreaterThanOrEqual(least)
    await setOnline(page, false)
    await setOnline(page, true)
  }
  await expect.poll(tries).toBeGreaterThanOrEqual(3)

  const fetched = await requestsOf(member, '/account/context')
  await leaveAndReturn(page)
  await expect.poll(() => requestsOf(member, '/account/context')).toHaveLength(fetched.length + 1)
  await expect(notice(page)).toBeHidden()
})
