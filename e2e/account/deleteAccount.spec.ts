/*
 * Deletes an account through the whole dialog: a mistyped word, a refusal by the server, then
 * success and the closing notice. At the end it tries to sign in with the old email and password,
 * which shows that the account is gone on the server and not just on the screen.
 */
import { expect, test } from '@playwright/test'
import { accessibilityFaults } from '../support/accessibility.ts'
import { newMember, nextReply } from '../support/server.ts'
import { atHome, openWithSession } from '../support/session.ts'

test('an account is deleted by a typed word, and the member learns what becomes of their data', async ({
  page,
}) => {
  const member = await newMember()
  await openWithSession(page, member)
  await atHome(page)
  await page.goto('/#/app/account')
  await page.getByRole('button', { name: 'Delete account' }).click()
  const question = page.getByRole('dialog', { name: 'Delete account' })
  const word = question.getByLabel('Type “Delete” to confirm')
  const confirm = question.getByRole('button', { name: 'Delete account' })
  // The trailing space is what gets refused: below, `delete` goes through, though the label writes
  // it with a capital.
  await word.fill('delete ')
  await confirm.click()
  await expect(question.getByText('Please type exactly “Delete”.')).toBeVisible()
  await expect(word).toBeFocused()
  expect(await accessibilityFaults(page, '[aria-modal]')).toEqual([])

  await word.fill('delete')
  // The delay of 1.5 seconds keeps the request under way while Escape is pressed.
  await nextReply('/account/deleteUser', { to: member, status: 500, delay: 1500 })
  await confirm.click()
  // Nothing calls back what is on its way: the window must not close as if it did.
  await page.keyboard.press('Escape')
  const refusal = page.getByRole('alertdialog', { name: /couldn’t be deleted/ })
  await refusal.getByRole('button').click()
  // Works only if the dialog outlived both Escape and the refusal, with the typed word still in
  // it.
  await confirm.click()
  const notice = page.getByRole('dialog', { name: /Your account is closed/ })
  await notice.getByRole('button', { name: 'OK, got it' }).click()
  await expect(question).toBeHidden()

  await page.getByRole('button', { name: 'I have an account' }).click()
  await page.getByLabel('Email').fill(member.email)
  await page.getByLabel('Password', { exact: true }).fill(member.password)
  await page.keyboard.press('Enter')
  await expect(page.getByText('Email and password don’t match.')).toBeVisible()
})
