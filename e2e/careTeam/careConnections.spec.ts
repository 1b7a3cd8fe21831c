/*
 * Plays a member who joins therapists by invite code, signs what their organisation asks for, and
 * leaves them again. Each test makes its own member and opens the Care team page with that
 * member's session. Failures are set up with nextReply ahead of the click that meets them, so
 * those lines cannot change places. Where the page alone does not prove a result, the recorded
 * requests or the member's context on the server are read as well.
 */
import { expect, type Page } from '@playwright/test'
import { accessibilityFaults } from '../support/accessibility.ts'
import { phoneOf } from '../support/phone.ts'
import { contextOf, newMember, nextReply, requestsOf } from '../support/server.ts'
import { atHome, openWithSession } from '../support/session.ts'
import { test } from '../support/test.ts'

// Who is connected may use the app only where a lock screen guards it.
test.beforeEach(({ page }) => page.addInitScript('webDebug = true'))

/**
 * The heading is awaited so that a caller's first click cannot land on Home. The tab is found by a
 * pattern because its name may hold more than these two words.
 */
async function openCareTeam(page: Page, member: Parameters<typeof openWithSession>[1]) {
  await openWithSession(page, member)
  await atHome(page)
  await page.getByRole('tab', { name: /Care team/ }).click()
  await expect(page.getByRole('heading', { name: 'Care team', level: 1 })).toBeVisible()
}

/**
 * Does not wait for an outcome, as that differs with the code: agreements, an alert or a
 * connection at once. A click needs a locator that matches one element, hence first() where the
 * page may show the button twice.
 */
async function enterCode(page: Page, code: string) {
  await page.getByRole('button', { name: 'Enter your invite code' }).first().click()
  await page.getByRole('textbox', { name: 'Invite code' }).fill(code)
  await page.getByRole('button', { name: 'Connect' }).click()
}

const agreements = (page: Page) => page.getByRole('dialog', { name: 'Agreements' })

/**
 * The dialogue has to be visible before the loop starts: count() does not wait, and on a dialogue
 * that is still opening it would give 0 and end the loop with nothing agreed.
 */
async function agreeToAll(page: Page) {
  await expect(agreements(page)).toBeVisible()
  // This locator is looked up anew at every use. A switch that has been turned on drops out of it,
  // so first() is then the next one still off, and a switch that was on beforehand is left alone.
  const open = agreements(page).getByRole('switch', { checked: false })
  while (await open.count()) await open.first().click()
}

const inCareTeam = (page: Page, name: string) => page.getByRole('main').getByRole('button', { name })

/**
 * Without a phone the optional chain gives undefined and Escape is pressed instead. With one,
 * pressBack has to return something, such as a promise, or Escape would follow it.
 */
const goBack = (page: Page) => phoneOf(page)?.pressBack() ?? page.keyboard.press('Escape')

test('an invite code leads past the agreements to a therapist, also when replies get lost @phone', async ({
  page,
}) => {
  const member = await newMember()
  await openCareTeam(page, member)
  // The spaces are there on purpose: the field shows "SAMUEL" without them after going back, and
  // the signed request carries it that way too.
  await enterCode(page, ' SAMUEL ')
  const window = agreements(page)
  await expect(window.getByRole('heading', { name: 'Stillwater Care' })).toBeVisible()
  expect(await accessibilityFaults(page)).toEqual([])

  // Put off: the code is still there.
  await goBack(page)
  await expect(window).toBeHidden()
  await expect(page.getByRole('textbox', { name: 'Invite code' })).toHaveValue('SAMUEL')
  await page.getByRole('button', { name: 'Connect' }).click()

  const therapy = window.getByRole('switch', { name: 'Your therapy' })
  // Reading is not agreeing. Going back from the text must leave the switch off, and the button at
  // the text turns it on.
  await window.getByRole('button', { name: 'Read it all Your therapy' }).click()
  await expect(page.getByText('You can stop at any time')).toBeVisible()
  await goBack(page)
  await expect(therapy).not.toBeChecked()
  await window.getByRole('button', { name: 'Read it all Your therapy' }).click()
  await page.getByRole('button', { name: 'I agree' }).click()
  await expect(therapy).toBeChecked()

  const sign = window.getByRole('button', { name: 'Continue' })
  // A name is not enough while a switch is still off, so Continue stays disabled until agreeToAll
  // has run.
  await window.getByRole('textbox', { name: 'Sign with your full name' }).fill('  Robin Meadows ')
  await expect(sign).toBeDisabled()
  await agreeToAll(page)
  // Both requests are lost before the server acts on them, and one click ends in the alert.
  // Further down a single lost reply is got over without one.
  await nextReply('/accounts/agreements', { to: member, lost: 'request', times: 2 })
  await sign.click()
  await expect(page.getByRole('alertdialog')).toContainText('Your signature is still here')
  await page.getByRole('button', { name: 'OK, got it' }).click()
  await expect(window.getByRole('textbox')).toHaveValue('  Robin Meadows ')
  // The server gets this one, and connects them.
  await nextReply('/accounts/agreements', { to: member, lost: 'reply' })
  await sign.click()

  const choice = page.getByRole('dialog', { name: 'May messages mention your health?' })
  await expect(choice.getByText('(Stillwater Care) may write to you')).toBeVisible()
  expect(await accessibilityFaults(page)).toEqual([])
  // Turns on the choice for notifications and leaves the one for emails alone. The first has to
  // reach the server as receive_phi_in_pushes, the other is found still off at the end of the
  // test.
  await choice.getByRole('switch', { name: 'Notifications may mention my health' }).click()
  await choice.getByRole('button', { name: 'All done' }).click()
  await expect(inCareTeam(page, 'Samuel Okafor')).toBeVisible()

  // The path is filtered by method, and the last POST is taken because the attempts before it may
  // be on record too.
  const signed = (await requestsOf(member, '/accounts/agreements')).filter(({ method }) => method === 'POST')
  expect(signed.at(-1)!.body).toHaveLength(3)
  // An empty object matches any object, so the first of the three agreements is the one held to
  // its fields. "  Robin Meadows " has to arrive as "Robin Meadows".
  expect(signed.at(-1)!.body).toMatchObject([
    { signature: 'Robin Meadows', connect: true, inviteCode: 'SAMUEL' },
    {},
    {},
  ])
  const { userPreferences } = (await contextOf(member)) as { userPreferences: object[] }
  expect(userPreferences).toContainEqual({ preference: 'receive_phi_in_pushes', value: 'true' })

  // The next of the same organisation has nothing to sign, and nothing to ask.
  await enterCode(page, 'hannah')
  // The code was typed in small letters this time and has to work all the same.
  await expect(page.getByText('You’re now connected with Hannah Weiss.').first()).toBeVisible()
  await expect(inCareTeam(page, 'Hannah Weiss')).toBeVisible()
  await expect(page.getByRole('dialog')).toHaveCount(0)

  // What was chosen is no choice for ever.
  await page.evaluate(() => void (location.hash = '/app/account/notifications'))
  await expect(page.getByRole('switch', { name: 'Emails may mention my health' })).not.toBeChecked()
  const pushes = page.getByRole('switch', { name: 'Notifications may mention my health' })
  await pushes.click()
  await expect(pushes).not.toBeChecked()
})

test('a code that leads nowhere says why, and stays for another try', async ({ page }) => {
  const member = await newMember({ careTeam: ['Ines'] })
  await openCareTeam(page, member)
  await enterCode(page, 'RUTH')
  const message = page.getByRole('alertdialog')
  // Waits until the alert is gone, so that the next call cannot read the text of the one before
  // it.
  const tellsOf = async (text: string) => {
    await expect(message).toContainText(text)
    await message.getByRole('button').click()
    await expect(message).toBeHidden()
  }
  await tellsOf('We don’t know this code')
  const code = page.getByRole('textbox', { name: 'Invite code' })
  await expect(code).toHaveValue('RUTH')

  await code.fill('HANNAH')
  await nextReply('/accounts/agreements', { to: member, status: 500 })
  await page.getByRole('button', { name: 'Connect' }).click()
  await tellsOf('We couldn’t confirm that')

  const connect = page.getByRole('button', { name: 'Connect' })
  // The member was made with Ines in the care team, so her code is a known one that has nothing
  // left to connect.
  await code.fill('INES')
  await connect.click()
  await tellsOf('already connected')

  // Given up before there is anything to sign.
  await code.fill('NOA')
  await nextReply('/accounts/agreements', { to: member, delay: 1000 })
  // Starts listening before the click, because a request sent earlier than that would be missed.
  // Cancel is then pressed while the reply is still held back for a second.
  const asked = page.waitForRequest(/\/accounts\/agreements/)
  await connect.click()
  await asked
  await page.getByRole('button', { name: 'Cancel' }).click()
  // The two are the request for HANNAH that got the 500 and the delayed one for NOA; RUTH and INES
  // add none. Waiting for this first gives the cancelled request time to arrive before dialogues
  // are counted.
  await expect.poll(async () => (await requestsOf(member, '/accounts/agreements')).length).toBe(2)
  await expect(page.getByRole('dialog')).toHaveCount(0)
  await page.getByRole('button', { name: 'Enter your invite code' }).first().click()

  await code.fill('HANNAH')
  // Ines belongs to the same organisation as Hannah, so there is nothing to sign and the app goes
  // on to the connect address.
  await nextReply('/accounts/practitioners/connect/v1', { to: member, lost: 'request', times: 2 })
  await connect.click()
  await tellsOf('We couldn’t confirm that')
  // The server has connected them, and the app finds out.
  await nextReply('/accounts/practitioners/connect/v1', { to: member, lost: 'reply' })
  await connect.click()
  await expect(page.getByText('You’re now connected with Hannah Weiss.').first()).toBeVisible()
  await expect(inCareTeam(page, 'Hannah Weiss')).toBeVisible()
})

test('new agreements wait in the to-do list until they are signed', async ({ page }) => {
  const member = await newMember({ messagesFromCoach: 0, agreementsWait: true })
  await openCareTeam(page, member)
  const task = page.getByRole('button', { name: 'Harbour Books' })
  // Tied to the row that holds the task's button, so a "New" on another row does not count.
  // Opening the task and going back unsigned takes the mark away, but the task stays.
  const mark = page.getByRole('listitem').filter({ has: task }).getByText('New')
  await expect(mark).toBeVisible()
  await task.click()
  await page.getByRole('button', { name: 'Go back' }).click()
  await expect(mark).toBeHidden()

  await task.click()
  await agreeToAll(page)
  await agreements(page).getByRole('textbox').fill('Robin Meadows')
  await page.context().setOffline(true)
  // The page learns a moment later that the network is gone. Pressing Enter before that could send
  // the signature as if it were online.
  await page.waitForFunction(() => !navigator.onLine)
  // fill left the focus in the signature field, so Enter submits from there. The name and the
  // switches must outlast the alert, as Continue is pressed later without entering them again.
  await page.keyboard.press('Enter')
  await expect(page.getByRole('alertdialog')).toContainText('You’re offline')
  await page.getByRole('button', { name: 'OK, got it' }).click()
  await page.context().setOffline(false)
  await page.getByRole('button', { name: 'Continue' }).click()
  await expect(task).toBeHidden()
})

test('whoever leaves the last therapist of an organization is signed out, and the next member finds no trace', async ({
  page,
}) => {
  // Two therapists of one organisation are needed: leaving Ines must not mention Stillwater Care,
  // while leaving Hannah, the last one, must.
  await openCareTeam(page, await newMember({ careTeam: ['Ines', 'Hannah'], agreementsWait: true }))
  // Goes as far as the question and leaves the answer to the caller, who first checks what it
  // says.
  const leave = async (name: string) => {
    await page
      .getByRole('button', { name: new RegExp(name) })
      .first()
      .click()
    await page.getByRole('button', { name: 'Leave' }).click()
  }
  const question = page.getByRole('alertdialog')
  await leave('Ines Duarte')
  await expect(question).not.toContainText('Stillwater Care')
  await question.getByRole('button', { name: 'Leave' }).click()
  await expect(inCareTeam(page, 'Ines Duarte')).toBeHidden()

  await leave('Hannah Weiss')
  await expect(question).toContainText('leave Stillwater Care')
  await question.getByRole('button', { name: 'Leave' }).click()
  await question.getByRole('button', { name: 'OK, got it' }).click()

  // Signs in through the form on the same page and not with a ready session, so whatever the first
  // member left behind in the app would still be there to show up.
  const next = await newMember({ name: 'Ada' })
  await page.getByRole('button', { name: 'I have an account' }).click()
  await page.getByLabel('Email').fill(next.email)
  await page.getByLabel('Password', { exact: true }).fill(next.password)
  await page.keyboard.press('Enter')
  await atHome(page, 'Ada')
  await page.getByRole('button', { name: 'Not right now' }).click()
  await page.getByRole('tab', { name: 'Care team', exact: true }).click()
  // Awaited before the names are counted, since a count of zero would also pass on a tab that is
  // still loading.
  await expect(page.getByRole('button', { name: 'Enter your invite code' }).last()).toBeVisible()
  await expect(page.getByText(/Hannah|Stillwater/)).toHaveCount(0)
})
