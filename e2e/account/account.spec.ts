/*
 * These tests drive the account screen in a real browser and check the outcome on the screen and,
 * where it matters, on the server. A test makes its own member, opens the app with that member's
 * session and waits for the home screen before it goes on. Failures are prepared with `nextReply`
 * before the action that sends the request, since the reply could otherwise be gone already. After
 * a prepared refusal the same action is repeated, to show that the screen is still usable and that
 * the second attempt gets through.
 */
import { expect, test, type Page } from '@playwright/test'
import { accessibilityFaults } from '../support/accessibility.ts'
import { contextOf, newMember, nextReply, requestsOf } from '../support/server.ts'
import { atHome, openWithSession } from '../support/session.ts'

/**
 * Sets only the fragment, so the running app changes its screen without a new page load. `void`
 * keeps the assigned text from being handed back to the test.
 */
const open = (page: Page, address: string) => page.evaluate((hash) => void (location.hash = hash), address)

test('the way out stands on the account screen, behind the gear of the Me tab', async ({ page }) => {
  await openWithSession(page, await newMember())
  await atHome(page)
  await page.getByRole('tab', { name: 'Me', exact: true }).click()
  await page.getByRole('button', { name: 'Your account' }).click()
  await expect(page.getByRole('heading', { name: 'Account', level: 1 })).toBeVisible()
  expect(await accessibilityFaults(page)).toEqual([])
  await page.getByRole('button', { name: 'Sign out' }).click()
  const question = page.getByRole('alertdialog')
  // Cancelling comes first, to show that the question closes without signing the member out: the
  // button is still there for the second round.
  await question.getByRole('button', { name: 'Cancel' }).click()
  await expect(question).toBeHidden()
  await page.getByRole('button', { name: 'Sign out' }).click()
  await question.getByRole('button', { name: 'Sign out' }).click()
  await expect(page.getByRole('button', { name: 'I have an account' })).toBeVisible()
})

test('without a network, the Me tab leads to the account only', async ({ page, context }) => {
  await openWithSession(page, await newMember())
  await atHome(page)
  // Cutting the network earlier could leave screens unloaded that the app fetches in the
  // background, and the account could then not open offline.
  await page.waitForLoadState('networkidle')
  await context.setOffline(true)
  await page.getByRole('tab', { name: 'Me', exact: true }).click()
  const notice = page.getByRole('alertdialog', { name: /see your progress/ })
  await notice.getByRole('button', { name: 'OK, got it' }).click()
  await expect(page).toHaveURL(/home$/)
  // Closing the notice left the member on the home screen, so the tab is pressed a second time to
  // take the other way out of the same notice.
  await page.getByRole('tab', { name: 'Me', exact: true }).click()
  await notice.getByRole('button', { name: 'Your account' }).click()
  await expect(page.getByRole('heading', { name: 'Account', level: 1 })).toBeVisible()
  await page.getByRole('button', { name: 'Go back' }).click()
  await atHome(page)
})

test('names and addresses are changed, and a refusal says so', async ({ page }) => {
  const member = await newMember()
  await openWithSession(page, member)
  await atHome(page)
  await open(page, '/app/account')
  await page.getByRole('button', { name: 'First name or nickname' }).click()
  const name = page.getByRole('dialog').getByLabel('First name or nickname')
  await expect(name).toHaveValue('Robin')
  await name.fill('')
  await name.press('Enter')
  await expect(page.getByText('Please fill in this field.')).toBeVisible()
  await name.fill('Sam')
  // The refusal holds for one request. The first Enter meets it, and the second, with the name
  // still in the field, is accepted.
  await nextReply('/account/name', { to: member, status: 500 })
  await name.press('Enter')
  await page.getByRole('alertdialog').getByRole('button').click()
  await name.press('Enter')
  await expect(page.getByRole('button', { name: 'First name or nickname Sam' })).toBeVisible()

  await page.getByRole('button', { name: /^Email/ }).click()
  const address = page.getByRole('dialog').getByLabel('Email')
  await address.fill('sam@')
  await address.press('Enter')
  await expect(page.getByText('This email address isn’t complete.')).toBeVisible()
  // Differs from `member` in the email alone. Once the change is sent, replies are prepared and
  // requests are looked up for the new address.
  const moved = { ...member, email: `sam.${member.email}` }
  await address.fill(moved.email)
  // The server takes it over, though no reply arrives: the member is asked to try again, and then finds it done.
  await nextReply('/account/email', { to: member, lost: 'reply' })
  // The reading of the account that follows is lost as well, so the app can't find out at once
  // that the change went through and has to ask for another try.
  await nextReply('/account/context', { to: moved, lost: 'reply' })
  await address.press('Enter')
  await page.getByRole('alertdialog').getByRole('button').click()
  // Being in the document is enough here: the dialog is still open and may cover the screen that
  // shows the new address.
  await expect(page.getByText(moved.email)).toBeAttached()
  await address.press('Enter')
  await expect(page.getByRole('dialog')).toBeHidden()
  // The second Enter closed the dialog without sending the change again, because the app had
  // meanwhile learnt that the address is the new one.
  expect(await requestsOf(moved, '/account/email')).toEqual([])
  const { accountUser } = await contextOf(member)
  expect(accountUser).toMatchObject({ user: { name: 'Sam', email: moved.email } })

  const send = page.getByRole('button', { name: 'Send the confirmation email again' })
  // The first round meets a prepared 500, and `undefined` leaves the second to the server's own
  // answer. Both end in a message that must be closed before the button can be pressed again.
  for (const status of [500, undefined]) {
    if (status) await nextReply('/account/sendValidateEmail', { to: moved, status })
    await send.click()
    await page.getByRole('alertdialog').getByRole('button').click()
  }
  await send.click()
  await expect.poll(() => requestsOf(moved, '/account/sendValidateEmail')).toHaveLength(2)
})

test('whoever leaves the organisation that pays signs in anew', async ({ page }) => {
  const accountUser = { account: { id: 1, sponsorName: 'Harbour Books' } }
  // The context given here puts the member into a paying organisation, whose name the question
  // must show.
  const member = await newMember({ context: { accountUser } })
  await openWithSession(page, member)
  await atHome(page)
  await open(page, '/app/account')
  // The refused round must leave the member where they are, with the button still there; only then
  // can the second round press it again.
  for (const status of [500, 200]) {
    await nextReply('/account/disconnectSponsor', { to: member, status })
    await page.getByRole('button', { name: 'Leave', exact: true }).click()
    await page
      .getByRole('alertdialog', { name: /Harbour Books/ })
      .getByRole('button', { name: 'Leave', exact: true })
      .click()
    // Only the refused round has an error to close. The message after the successful one is
    // handled below the loop.
    if (status === 500)
      await page
        .getByRole('alertdialog', { name: /went wrong/ })
        .getByRole('button')
        .click()
  }
  await page
    .getByRole('alertdialog', { name: /with this organization has changed/ })
    .getByRole('button')
    .click()
  await expect(page.getByRole('button', { name: 'I have an account' })).toBeVisible()
})

test('an older account keeps its address until support changes it', async ({ page }) => {
  // Three days are enough for the dialog to offer a link to support, whereas the fresh member
  // above could type a new address.
  await openWithSession(page, await newMember({ daysOld: 3 }))
  await atHome(page)
  await open(page, '/app/account')
  await page.getByRole('button', { name: /^Email/ }).click()
  await expect(page.getByRole('dialog').getByRole('link', { name: 'support@' })).toBeVisible()
})

test('a passcode that the server refuses is taken back, and so is its removal', async ({ page }) => {
  const member = await newMember()
  await openWithSession(page, member)
  await atHome(page)
  await open(page, '/app/account')
  // A locator looks for its button each time it is used, so both can be made now, though there is
  // no passcode to remove yet.
  const [set, remove] = ['Set a passcode', 'Remove the passcode'].map((name) =>
    page.getByRole('button', { name }),
  )
  for (const status of [500, undefined]) {
    if (status) await nextReply('/account/setPasscode', { to: member, status })
    await set!.click()
    // The passcode 4711 is typed twice in a row, eight digits in one go, with nothing to press in
    // between.
    for (const digit of '47114711') await page.getByRole('button', { name: digit, exact: true }).click()
    // The round without a prepared status succeeds, so there is no message to close, and the
    // passcode stays set for the removal below.
    if (!status) continue
    await page.getByRole('alertdialog').getByRole('button').click()
    await expect(set!).toBeVisible()
  }
  // The refused removal must leave the passcode in place, which shows in the button to remove it.
  // The next click really removes it, and the button to set one returns.
  await nextReply('/account/clearPasscode', { to: member, status: 500 })
  await remove!.click()
  await page.getByRole('alertdialog').getByRole('button').click()
  await expect(remove!).toBeVisible()
  await remove!.click()
  await expect(set!).toBeVisible()
})
