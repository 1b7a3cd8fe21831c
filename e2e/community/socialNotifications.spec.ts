/*
 * Follows one answer along both ways it reaches the author of a post: the push, tapped while the
 * app isn't running, and the list of notifications. The second member and the archiving go
 * straight to the server. Starting the app again gives a new page, and all later steps use that
 * one. The same entry in the list is then opened twice, first without a network and later after
 * the post has gone.
 */
import { expect, type Page } from '@playwright/test'
import type { MadeMember } from '../../server/testing/newMember.ts'
import { accessibilityFaults } from '../support/accessibility.ts'
import { lastPush, newMember, sendPush, server } from '../support/server.ts'
import { atHome, openWithSession } from '../support/session.ts'
import { test } from '../support/test.ts'

const GRATITUDE = 4
const preferences = {
  viewed_community_rules: 'true',
  last_viewed_community_rules: new Date().toISOString().slice(0, 10),
  completed_social_intro: 'true',
  notification_timing: '09:00',
}

/**
 * A text matches as a part and in any case here, so "Notifications" also finds "New
 * notifications".
 */
const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name })

/** From another phone. */
async function post<Answer>({ session }: MadeMember, path: string, body: object) {
  const reply = await fetch(`${server}/app${path}`, {
    method: 'POST',
    headers: { 'Content-Type': 'application/json', Session: session },
    body: JSON.stringify(body),
  })
  // The path is the message of a failed check, which tells which of the calls was refused.
  expect(reply.ok, path).toBe(true)
  const text = await reply.text()
  // Some replies have no body, and parsing an empty text would throw, so they give undefined.
  return (text ? JSON.parse(text) : undefined) as Answer
}

test('whoever is answered follows a push to the post, and later the list, until the post is gone', async ({
  page,
  phone,
}) => {
  test.slow()
  const [ann, ben] = [
    await newMember({ preferences, nickname: 'Ann' }),
    await newMember({ preferences, nickname: 'Ben' }),
  ]
  const words = { groupId: GRATITUDE, title: 'The heron is back' }
  const { id: postId } = await post<{ id: number }>(ann, '/groups/post', words)
  await openWithSession(page, ann)
  await atHome(page)
  // Sends until exactly one push comes back, so the phone can be reached before the comment sets
  // off the push that matters.
  await expect.poll(() => sendPush(ann, { message: 'Hello' })).toHaveLength(1)
  await post(ben, '/groups/post/comment', { postId, groupId: GRATITUDE, title: 'Which heron?' })
  const push = (await lastPush(ann))!
  expect(push.message).toBe('Someone answered you')

  await phone.killApp()
  await phone.notifications.tapPush(push)
  const app = await phone.startApp()
  await expect(app.getByText('The heron is back')).toBeVisible()
  await expect(app.getByText('Which heron?')).toBeVisible()
  await button(app, 'Go back').click()

  await button(app, 'New notifications').click()
  const answered = button(app, /commented on your post "Which heron\?"/)
  await expect(answered).toBeVisible()
  expect(await accessibilityFaults(app)).toEqual([])
  // What cannot be had at once comes with the network.
  await phone.setOnline(false)
  await answered.press('Enter')
  await expect(button(app, 'Try again')).toBeVisible()
  await phone.setOnline(true)
  // Nobody presses "Try again": the post has to load by itself once the network is back.
  await expect(app.getByText('The heron is back')).toBeVisible()
  await button(app, 'Go back').click()

  await post(ann, '/groups/post/archive', { postId })
  await answered.click()
  await expect(app.getByText('It was removed a moment ago')).toBeVisible()
  // The news stands on the screen itself, so no window may ask to be closed as well.
  await expect(app.getByRole('alertdialog')).toHaveCount(0)
  await button(app, 'Go back').click()
  await button(app, 'Go back').click()
  // Here the whole name is compared, so the button may no longer be called "New notifications".
  await expect(button(app, 'Notifications')).toHaveAccessibleName('Notifications')
})
