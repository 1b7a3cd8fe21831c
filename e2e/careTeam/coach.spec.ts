/*
 * Follows a member whom a coach has invited, from the invitation to a booked talk and on to
 * leaving the coach. Clicks go through the page, while careTeamOf asks the server who is
 * connected, who has invited and which appointments stand, so a step that merely looks done is
 * noticed. The tests differ in what stands in the way: an unconfirmed email address and unsigned
 * agreements, a missing lock screen, or replies that fail.
 */
import { expect, type Page } from '@playwright/test'
import type { MadeMember } from '../../server/testing/newMember.ts'
import type { Appointment } from '../../www/js/clientservices/careTeam/careTeam.ts'
import { accessibilityFaults } from '../support/accessibility.ts'
import { phoneOf } from '../support/phone.ts'
import { contextOf, lastCode, newMember, nextReply, requestsOf, server } from '../support/server.ts'
import { atHome, openWithSession } from '../support/session.ts'
import { test } from '../support/test.ts'

/**
 * A string matches any button whose name contains it, whatever the case. Where that could hit too
 * much, a pattern with anchors is passed, such as /^Get started$/.
 */
const press = (page: Page, name: string | RegExp) => page.getByRole('button', { name }).click()
const heading = (page: Page, name: string) => page.getByRole('heading', { name, exact: true })
const alert = (page: Page) => page.getByRole('alertdialog')
const goBack = (page: Page) => phoneOf(page)?.pressBack() ?? page.keyboard.press('Escape')
const times = (page: Page) => page.getByRole('group', { name: 'Choose a time' }).getByRole('radio')

/**
 * An init script takes effect when a page loads, so it has to be added before the session is
 * opened. The lock screen test opens the app without this function, since it sets the phone's lock
 * itself.
 */
async function openCareTeam(page: Page, member: MadeMember) {
  // Who is connected may use the app only where a lock screen guards it.
  await page.addInitScript('webDebug = true')
  await openWithSession(page, member)
  await atHome(page)
  await page.getByRole('tab', { name: /Care team/ }).click()
}

/**
 * Ends on the coach's own page, where the invitation can be accepted. An alert that closes that
 * page makes another call necessary.
 */
async function meetCoach(page: Page, name: string) {
  await press(page, 'Meet your coach')
  await press(page, `Meet ${name}`)
  await expect(heading(page, 'About me')).toBeVisible()
}

/**
 * Asks the server anew at each call, so a result kept from before a step can be compared with one
 * from after it. People are cut down to first names, which makes the expectations short; the ids
 * are kept for addresses that need them.
 */
async function careTeamOf(member: MadeMember) {
  const { connectionContext, appointmentContext } = (await contextOf(member)) as {
    connectionContext: Record<'practitioners' | 'invitedPractitioners', { id: number; firstName: string }[]>
    appointmentContext: { appointments: Appointment[] }
  }
  const names = (people: { firstName: string }[]) => people.map(({ firstName }) => firstName)
  return {
    connected: names(connectionContext.practitioners),
    invited: names(connectionContext.invitedPractitioners),
    invitedIds: connectionContext.invitedPractitioners.map(({ id }) => id),
    appointments: appointmentContext.appointments,
  }
}

test('an invitation is put off, then accepted, and leads to a first talk, which is moved and canceled @phone', async ({
  page,
}) => {
  const coach = test.info().project.name === 'phone' ? 'Yuki' : 'Marcus'
  // With the email address unconfirmed, the first Get started leads to sending a mail and not to
  // the agreements.
  const member = await newMember({ invitedBy: coach, emailConfirmed: false })
  await openCareTeam(page, member)
  await press(page, 'Meet your coach')
  await expect(page.getByRole('dialog', { name: 'Somebody in your corner' })).toBeFocused()
  expect(await accessibilityFaults(page)).toEqual([])
  await press(page, 'Go back')
  await expect(page.getByText('Would like to be your coach')).toBeVisible()

  await meetCoach(page, coach)
  expect(await accessibilityFaults(page)).toEqual([])
  const start = page.getByRole('button', { name: 'Get started' })
  await start.click()
  await press(page, 'Send')
  await expect(alert(page)).toBeVisible()
  await press(page, 'OK, got it')
  // Confirms the address with a plain request, of which the open page hears nothing. The next
  // click on Get started has to find out without a reload.
  await fetch(`${server}/app/validateEmail?ref=${await lastCode(member.email)}`)

  // Without a signature nothing has happened.
  const agreements = page.getByRole('dialog', { name: 'Agreements' })
  await start.click()
  await expect(agreements).toBeVisible()
  await goBack(page)
  expect((await careTeamOf(member)).invited).toEqual([coach])
  // Two quick clicks must open one dialogue: the check below fails if its locator matches two.
  await start.dblclick()
  await expect(agreements).toBeVisible()
  // all() does not wait and takes the switches as they are at that moment, which is why the
  // dialogue is awaited first. Each gets one click, so they all have to start out off.
  for (const toggle of await agreements.getByRole('switch').all()) await toggle.click()
  await agreements.getByRole('textbox').fill('Robin Meadows')
  await press(page, 'Continue')

  await expect(heading(page, 'May messages mention your health?')).toBeVisible()
  await press(page, 'Continue')
  await expect(page.getByRole('dialog', { name: 'How about a first talk?' })).toBeVisible()
  expect(await careTeamOf(member)).toMatchObject({ connected: [coach], invited: [] })
  // The signature itself has connected the coach, so no separate connect request may have been
  // sent.
  expect((await requestsOf(member)).filter(({ path }) => path.endsWith('/connect/v1'))).toEqual([])
  expect(await accessibilityFaults(page)).toEqual([])

  // Stepping back must not lose the offer: the free times can still be reached from the page, and
  // once more after leaving them.
  await goBack(page)
  await press(page, 'See free times')
  await expect(times(page).first()).toBeVisible()
  await goBack(page)
  await press(page, 'See free times')
  expect(await accessibilityFaults(page)).toEqual([])
  await times(page).first().check()
  // It was held for too long, and then the reply gets lost.
  await nextReply('/appointments/claim/', { to: member, status: 404 })
  await nextReply('/appointments/claim/', { to: member, lost: 'reply' })
  // A single press has to get past both replies prepared above and still end in a booking.
  await press(page, 'Book this time')
  await expect(heading(page, 'Your session is booked')).toBeVisible()
  await press(page, 'OK, got it')

  const card = page.getByRole('article', { name: 'Appointment' })
  await expect(card).toContainText(coach)
  const { appointments } = await careTeamOf(member)
  // The claim with the lost reply had reached the server. Exactly one appointment shows that
  // trying again did not book a second one.
  expect(appointments).toHaveLength(1)
  await press(page, 'Change the time')
  // Picking from the following week makes sure that the new start is later than the one kept in
  // appointments.
  await press(page, 'Next week')
  await times(page).first().check()
  await press(page, 'Move it to this time')
  // The button in the alert has the same name as the one that opened it, so it is looked for
  // inside the alert.
  await alert(page).getByRole('button', { name: 'Move it to this time' }).click()
  await expect(page.getByRole('dialog')).toBeHidden()
  expect((await careTeamOf(member)).appointments[0]!.startTime).toBeGreaterThan(appointments[0]!.startTime)
  await press(page, 'Change the time')
  await press(page, 'Cancel this session')
  await press(page, 'Cancel session')
  await expect(card).toBeHidden()
  expect((await careTeamOf(member)).appointments).toEqual([])
})

test('without a screen lock nobody is connected, and nobody signed out', async ({ page, phone }) => {
  const member = await newMember({ invitedBy: 'Marcus' })
  await openWithSession(page, member)
  await atHome(page)
  // Taken away once Home is reached, so that it is the invitation, and not the start of the app,
  // that meets the missing lock.
  phone.hasLockScreen = false
  const advice = page.getByRole('dialog', { name: 'Your phone needs a screen lock' })
  // The lock is set while the advice is still open, so it is there by the time the member goes on.
  // The step that was stopped has to be pressed again afterwards.
  const setLock = async () => {
    await expect(advice).toBeVisible()
    phone.hasLockScreen = true
    await press(page, 'OK, got it')
  }
  await page.getByRole('tab', { name: /Care team/ }).click()
  await meetCoach(page, 'Marcus')
  await press(page, 'Get started')
  await setLock()
  expect((await careTeamOf(member)).invited).toEqual(['Marcus'])
  await press(page, 'Get started')
  const agreements = page.getByRole('dialog', { name: 'Agreements' })
  await expect(agreements).toBeVisible()
  await goBack(page)
  await expect(agreements).toBeHidden()
  await press(page, 'Go back')

  // The way to a therapist from Home asks for the lock as well, and after setLock it goes on from
  // the same question.
  phone.hasLockScreen = false
  await page.getByRole('tab', { name: 'Home' }).click()
  await press(page, 'Therapy from home')
  await press(page, /^Get started$/)
  await press(page, 'Begin')
  await page.getByRole('option', { name: 'None of these' }).click()
  await press(page, 'Continue')
  await setLock()
  await press(page, 'Continue')
  await expect(page.getByLabel('State', { exact: true })).toBeVisible()
})

test('a second coach needs one tap, also when the reply gets lost; the talk can wait, and the coach be left', async ({
  page,
}) => {
  const member = await newMember({ messagesFromCoach: 0, invitedBy: 'Marcus' })
  await openCareTeam(page, member)
  await meetCoach(page, 'Marcus')
  // Read while the invitation is open, since an accepted one is no longer among invitedIds.
  const yes = `/accounts/practitioners/${(await careTeamOf(member)).invitedIds[0]}/connect/v1`
  // This refusal is made up for one request, and the server still holds the invitation. That is
  // why the coach can be met again after the alert.
  await nextReply(yes, { to: member, status: 404, body: { code: 1019 } })
  await press(page, 'Get started')
  await expect(alert(page)).toContainText('This invitation is no longer open')
  await press(page, 'OK, got it')
  await meetCoach(page, 'Marcus')
  await nextReply(yes, { to: member, lost: 'request', times: 2 })
  await press(page, 'Get started')
  await expect(alert(page)).toContainText('We couldn’t confirm that')
  await press(page, 'OK, got it')
  // The server connects the two but its answer is lost. One tap still has to lead on to the offer
  // of a talk.
  await nextReply(yes, { to: member, lost: 'reply' })
  await press(page, 'Get started')

  // Nobody asks again what messages may say.
  await press(page, 'Skip')
  await expect(alert(page)).toContainText('Marcus is part of your care team now')
  await press(page, 'OK, got it')
  await expect(page.getByRole('dialog')).toBeHidden()
  // Stops at the question, because its text depends on who is left. With Noa still there it must
  // not name Harbour Books; for Noa, the last coach, it must.
  const leave = async (name: string) => {
    await press(page, new RegExp(`^More about ${name}`))
    await expect(heading(page, 'About me')).toBeVisible()
    expect(await accessibilityFaults(page)).toEqual([])
    await press(page, 'Leave this coach')
  }

  await press(page, /^More about Marcus/)
  await press(page, 'Write to me')
  await expect(page.getByRole('textbox', { name: 'Write to your care team' })).toBeVisible()
  await press(page, 'Go back')

  await leave('Marcus')
  await expect(alert(page)).not.toContainText('Harbour Books')
  await alert(page).getByRole('button', { name: 'Leave' }).click()
  await expect(page.getByRole('button', { name: /^More about Marcus/ })).toBeHidden()
  expect((await careTeamOf(member)).connected).toEqual(['Noa'])

  // With the last coach goes the organization.
  await leave('Noa')
  await expect(alert(page)).toContainText('leave Harbour Books')
  await alert(page).getByRole('button', { name: 'Leave' }).click()
  await press(page, 'OK, got it')
  await expect(page.getByRole('button', { name: 'I have an account' })).toBeVisible()
})
