/*
 * Checks how far hiding a person or reporting their words reaches: coach messages stay readable,
 * while Home and the notifications drop what was hidden or reported. Posts and comments are made
 * straight through the server as other people, and the member under test then acts in the page.
 * Each test first sees the thing on the screen and only later expects it to be gone, because an
 * absence alone would also pass on a screen that shows nothing.
 */
import { expect, type Page } from '@playwright/test'
import type { FeedContext } from '../../www/js/clientservices/home/feed.ts'
import { contextOf, newMember, postAs, server } from '../support/server.ts'
import { atHome, hasStoredContext, openWithSession } from '../support/session.ts'
import { test } from '../support/test.ts'

const GRATITUDE = 4
const preferences = {
  viewed_community_rules: 'true',
  last_viewed_community_rules: new Date().toISOString().slice(0, 10),
  completed_social_intro: 'true',
}

const messages = (page: Page) => page.getByRole('list', { name: 'Messages' })
/**
 * Changing only the fragment keeps the running document and its memory, so a screen can't be right
 * merely because the app started afresh. The void keeps evaluate from handing the address back.
 */
const open = (page: Page, address: string) =>
  page.evaluate((address) => void (location.hash = address), address)
const openPost = (page: Page, id: number) => open(page, `/app/communities/posts/comments?postId=${id}`)

/**
 * Expects a post to be open already. The wait at the end matters: the app leaves the post by
 * itself, and a caller that opened another screen too soon could be overtaken by that.
 */
async function hide(page: Page) {
  await page
    .getByRole('button', { name: /^Hide everything from/ })
    .first()
    .click()
  await page.getByRole('button', { name: 'Hide', exact: true }).click()
  await expect(page).not.toHaveURL(/comments/)
}

/** The coach of the sample data, at work. */
async function noa() {
  const reply = await fetch(`${server}/app/account/login`, {
    method: 'POST',
    headers: { 'Content-Type': 'application/json' },
    body: JSON.stringify({ email: 'noa@example.com', password: 'Quiet-River-7' }),
  })
  // Takes the value between "token=" and the next semicolon, so "token=abc; Path=/" gives "abc". A
  // refused login without this header throws here, before any post is tried.
  return { session: /token=([^;]+)/.exec(reply.headers.get('Session')!)![1]! }
}

test('whoever hides a coach’s post in a community still reads their messages', async ({ page }) => {
  const member = await newMember({ preferences, nickname: 'Ada', messagesFromCoach: 2 })
  const [groupId] = member.chatIds
  const coach = await noa()
  const post = { groupId: GRATITUDE, title: 'Thankful for early mornings' }
  const { id } = await postAs<{ id: number }>(coach, '/groups/post', post)
  await openWithSession(page, member)
  await atHome(page)
  await hasStoredContext(page)
  await open(page, `/app/therapy/therapist/posts?groupId=${groupId}`)
  await expect(messages(page)).toContainText('Message 2')
  await openPost(page, id)
  await hide(page)

  // Written after the hiding, so it shows that new messages from the coach still arrive, not only
  // those from before.
  await postAs(coach, '/groups/post', { groupId, title: 'How was your week?' })
  await open(page, `/app/therapy/therapist/posts?groupId=${groupId}`)
  await expect(messages(page)).toContainText('How was your week?')
  await expect(messages(page)).toContainText('Message 2')
  // Takes the post out of the community again, since other tests post to the same group.
  await postAs(coach, '/groups/post/archive', { postId: id })
})

test('Home drops the post of somebody whom the member has hidden, also without a network', async ({
  page,
}) => {
  const member = await newMember({ preferences, nickname: 'Ada' })
  // The member's own feed on the server tells which post and which feature Home should show, so no
  // title has to be fixed here.
  const { feedItems } = (await contextOf(member)).feedContext as FeedContext
  const { post } = feedItems!.find(({ type }) => type === 'community')!
  const { params } = feedItems!.find(({ type }) => type === 'feature')!
  await openWithSession(page, member)
  await atHome(page)
  await hasStoredContext(page)
  const card = page.getByText(post!.title.slice(0, 30))
  await expect(card).toBeAttached()
  await openPost(page, post!.id)
  await hide(page)
  await open(page, '/app/home')
  await atHome(page)
  await expect(card).toHaveCount(0)
  // Only requests to the server's address fail from here on. After the reload, Home has to do with
  // what the phone has kept.
  await page.route(`${server}/**`, (route) => route.abort())
  await page.reload()
  await atHome(page)
  // The feature proves that Home has filled itself without the server. Only then does the missing
  // card below mean anything.
  await expect(page.getByText(String(params!.title)).first()).toBeAttached()
  await expect(card).toHaveCount(0)
})

test('Notifications forget words that the member has reported', async ({ page }) => {
  const [ada, ben] = [
    await newMember({ preferences, nickname: 'Ada' }),
    await newMember({ preferences, nickname: 'Ben' }),
  ]
  const post = { groupId: GRATITUDE, title: 'The heron is back' }
  const { id: postId } = await postAs<{ id: number }>(ada, '/groups/post', post)
  for (const title of ['Lovely', 'Nobody cares about your heron'])
    await postAs(ben, '/groups/post/comment', { postId, groupId: GRATITUDE, title })
  await openWithSession(page, ada)
  await atHome(page)
  await hasStoredContext(page)
  await open(page, '/app/communities/notifications')
  await page.getByRole('button', { name: /Nobody cares/ }).click()
  // The reported comment is expected at the top, although it was posted after "Lovely".
  const comment = page.getByRole('list', { name: 'Comments' }).getByRole('listitem').first()
  await expect(comment).toContainText('Nobody cares')
  await comment.getByRole('button', { name: 'Report this' }).click()
  await page.getByPlaceholder('What is wrong with it?').fill('It hurts')
  await page.getByRole('dialog').getByRole('button', { name: 'Report' }).click()
  await page.getByRole('button', { name: 'OK, got it' }).click()
  await page.getByRole('button', { name: 'Go back' }).click()
  // Waiting for the harmless comment first makes sure that the list is back before the other one
  // is counted.
  await expect(page.getByRole('button', { name: /Lovely/ })).toBeVisible()
  await expect(page.getByRole('button', { name: /Nobody cares/ })).toHaveCount(0)
})
