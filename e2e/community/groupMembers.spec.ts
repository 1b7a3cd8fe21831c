/*
 * Plays one small chat group through the browsers of two members. The owner's page comes first:
 * she mentions the others, opens the list of members and removes one. A second page then shows the
 * smaller group to a member, who leaves it. Both pages use the same group id, and the counts of 3
 * and then 2 tie the steps together, so their order matters.
 */
import { randomUUID } from 'node:crypto'
import { expect } from '@playwright/test'
import { accessibilityFaults } from '../support/accessibility.ts'
import { newMember, nextReply } from '../support/server.ts'
import { atHome, hasStoredContext, openWithSession } from '../support/session.ts'
import { test } from '../support/test.ts'

const rulesAccepted = {
  viewed_community_rules: 'true',
  last_viewed_community_rules: new Date().toISOString().slice(0, 10),
  completed_social_intro: 'true',
}

test('members name each other, the owner takes somebody out, and who leaves does not see the chat again', async ({
  page,
  browser,
}) => {
  // The random ending gives each run its own group, so members from earlier runs can't upset the
  // counts of 3 and 2.
  const chatGroup = `Walkers ${randomUUID().slice(0, 8)}`
  const join = (nickname: string) => newMember({ preferences: rulesAccepted, chatGroup, nickname })
  const [ada, ben] = [await join('Ada'), await join('ben')]
  await join('Cleo')
  const groupId = ada.chatIds[0]
  await openWithSession(page, ada)
  await atHome(page)
  await hasStoredContext(page)

  await page.goto(`/#/app/groups/posts?groupId=${groupId}`)
  const field = page.getByRole('textbox', { name: /^Write/ })
  await field.pressSequentially('Hello @be')
  await expect(page.getByRole('list', { name: 'Choose whom to mention' }).getByRole('listitem')).toHaveCount(
    1,
  )
  await field.press('Tab')
  await page.keyboard.press('Enter')
  await expect(field).toHaveValue('Hello @ben ')
  await expect(field).toBeFocused()
  // A phone's keyboard names no keys.
  await field.fill('Hello @ben @cl')
  await page.getByRole('button', { name: 'Cleo' }).tap()
  await expect(field).toHaveValue('Hello @ben @Cleo ')
  await page.getByRole('button', { name: 'Send' }).click()

  await page.getByRole('button', { name: /\(3\)/ }).click()
  const members = page.getByRole('list', { name: 'Members' }).getByRole('listitem')
  // An array checks number and order as well as text. The lower-case ben stands before Cleo, where
  // a plain comparison of character codes would put the capital C first.
  await expect(members).toHaveText([/Ada - You/, /ben/, /Cleo/])
  expect(await accessibilityFaults(page)).toEqual([])
  // Without exact, a name also matches as a part and in any case, so a button such as "Remove:
  // ben" would fit too.
  await members.getByRole('button', { name: 'ben', exact: true }).click()
  await expect(page.getByRole('heading', { name: 'Profile' })).toBeVisible()
  await page.getByRole('button', { name: 'Go back' }).click()
  // It is done, only the reply gets lost.
  await nextReply('/groups/removeUser', { to: ada, lost: 'reply' })
  await page.getByRole('button', { name: 'Remove: Cleo' }).click()
  await page.getByRole('button', { name: 'Remove', exact: true }).click()
  await expect(members).toHaveCount(2)
  await page.getByRole('button', { name: 'Go back' }).click()
  await expect(page.getByRole('button', { name: /\(2\)/ })).toBeVisible()

  // A page taken from the browser itself gets its own context, which keeps Ben's session and
  // storage apart from Ada's.
  const other = await browser.newPage()
  await openWithSession(other, ben)
  await atHome(other)
  await hasStoredContext(other)
  await other.goto(`/#/app/groups/posts?groupId=${groupId}`)
  await other.getByRole('button', { name: /\(2\)/ }).click()
  await expect(other.getByRole('button', { name: /^Remove/ })).toHaveCount(0)
  await other.getByRole('button', { name: 'Leave' }).click()
  // Once the app asks again, two buttons are called Leave; the one that confirms comes later in
  // the document.
  await other.getByRole('button', { name: 'Leave' }).last().click()
  await expect(other).toHaveURL(/app\/home/)
  await other.close()
})
