import { expect } from '@playwright/test'
import { newMember } from '../support/server.ts'
import { atHome, openWithSession } from '../support/session.ts'
import { test } from '../support/test.ts'

test.use({ platform: 'ios' })

test('what is written stays above the keyboard and its bar, also when the phone is turned', async ({
  page,
  phone,
}) => {
  const preferences = {
    viewed_community_rules: 'true',
    last_viewed_community_rules: new Date().toISOString().slice(0, 10),
    completed_social_intro: 'true',
  }
  const member = await newMember({ chatGroup: 'Sunday walkers', nickname: 'Ada', preferences })
  await openWithSession(page, member)
  await atHome(page)
  expect(phone.calls).toContainEqual({
    call: 'Keyboard.setAccessoryBarVisible',
    options: { isVisible: true },
  })
  await page.goto(`/#/app/groups/posts?groupId=${member.chatIds.at(-1)}`)
  const field = page.getByRole('textbox', { name: /^Write/ })
  await field.focus()
  const bottom = () => field.evaluate((field) => field.getBoundingClientRect().bottom)
  for (const [width, height, keyboardHeight] of [
    [390, 844, 380],
    [844, 390, 200],
    [390, 844, 380],
  ] as const) {
    await page.setViewportSize({ width, height })
    await phone.emit('Keyboard', 'keyboardWillShow', { keyboardHeight })
    await expect.poll(bottom).toBeLessThanOrEqual(height - keyboardHeight)
  }
})

test('the number on the icon goes with every return to the app', async ({ page, phone }) => {
  await openWithSession(page, await newMember())
  await atHome(page)
  await phone.leaveApp()
  phone.notifications.waiting.push({ message: 'Ana has written' })
  await phone.returnToApp()
  await expect.poll(() => phone.notifications.waiting.length).toBe(0)
})
