/*
 * Follows posts and comments through bad networks, restarts of the app and content that
 * disappears. One member uses the page while another acts directly on the server. Replies are
 * prepared just before the click that needs them: delayed, refused, or lost after the server has
 * done its work. What counts afterwards is that words survive a failure, that a repeated attempt
 * leaves one result and not two, and that the member ends up on a screen that still exists.
 */
import { expect, type Page } from '@playwright/test'
import type { MadeMember } from '../../server/testing/newMember.ts'
import { accessibilityFaults } from '../support/accessibility.ts'
import { newMember, nextReply, postAs, requestsOf } from '../support/server.ts'
import { atHome, hasStoredContext, hasStoredDraft, openWithSession } from '../support/session.ts'
import { test } from '../support/test.ts'

const GRATITUDE = 4
const preferences = {
  viewed_community_rules: 'true',
  last_viewed_community_rules: new Date().toISOString().slice(0, 10),
  completed_social_intro: 'true',
}

const field = (page: Page) => page.getByRole('textbox', { name: 'Write a comment' })
const comments = (page: Page) => page.getByRole('list', { name: 'Comments' })
/**
 * Only an element that holds a second-level heading counts, which tells the post from anything
 * else that shares its class.
 */
const post = (page: Page) => page.locator('.community-post', { has: page.getByRole('heading', { level: 2 }) })
const agree = (page: Page) => page.getByRole('button', { name: 'OK, got it' }).click()

/** From another phone. Answers the id. */
const write = async (member: MadeMember, title: string) =>
  (await postAs<{ id: number }>(member, '/groups/post', { groupId: GRATITUDE, title })).id

/**
 * Starts on Home and waits for the stored context before it moves on by fragment, without loading
 * the page again. It returns once the post is visible, so callers can act on it at once.
 */
async function openPost(page: Page, member: MadeMember, postId: number) {
  await openWithSession(page, member)
  await atHome(page)
  await hasStoredContext(page)
  await page.evaluate((id) => (location.hash = `/app/communities/posts/comments?postId=${id}`), postId)
  await expect(post(page)).toBeVisible()
}

test('a member likes and answers a post, once each, whatever the network does', async ({ page }) => {
  const [ada, ben] = [
    await newMember({ preferences, nickname: 'Ada' }),
    await newMember({ preferences, nickname: 'Ben' }),
  ]
  const postId = await write(ben, 'The kettle sang today. <b>Twice.</b>')
  await openPost(page, ada, postId)
  await expect(page.getByText('Nobody has answered yet')).toBeVisible()

  // Both replies are held back for half a second, so the two clicks of the double click fall into
  // the time when the first like is still under way.
  await nextReply(`/groups/post/${postId}/exists`, { to: ada, delay: 500, times: 2 })
  // A new post already counts one like, so a single like has to make it two.
  await post(page).getByRole('button', { name: 'Like this 1 like' }).dblclick()
  await expect(post(page).getByRole('button', { name: 'Take back your like 2 likes' })).toBeFocused()
  // The second click may neither send another like nor take the first one back: one request to
  // vote, none to remove the vote.
  await expect.poll(async () => (await requestsOf(ada, '/groups/post/voteUp')).length).toBe(1)
  await expect.poll(() => requestsOf(ada, '/groups/post/removeVote')).toHaveLength(0)

  await field(page).pressSequentially('@b')
  await page.getByRole('list', { name: 'Choose whom to mention' }).getByRole('button', { name: 'Ben' }).tap()
  await expect(field(page)).toHaveValue('@Ben ')
  await field(page).pressSequentially('Mine, too, and')
  // The phone ends the app in the middle of the sentence.
  await hasStoredDraft(page, '@Ben Mine, too, and')
  await page.reload()
  await expect(field(page)).toHaveValue('@Ben Mine, too, and')
  await field(page).fill('@Ben Mine, too')

  // First of three attempts that go wrong: no network, then an error from the server, then a reply
  // that gets lost. The text is never typed again between them, so each failure has to leave it in
  // the field.
  await page.context().setOffline(true)
  await page.getByRole('button', { name: 'Post', exact: true }).click()
  await agree(page)
  await page.context().setOffline(false)
  await nextReply('/groups/post/comment', { to: ada, status: 500 })
  await page.getByRole('button', { name: 'Post', exact: true }).click()
  await expect(page.getByText('Your comment couldn’t be posted')).toBeVisible()
  await agree(page)
  await expect(field(page)).toHaveValue('@Ben Mine, too')
  // This time the server keeps the comment, but the app doesn't hear of it. The app has to find
  // that out, empty the field and show one comment, not two.
  await nextReply('/groups/post/comment', { to: ada, lost: 'reply' })
  await page.getByRole('button', { name: 'Post', exact: true }).click()
  await expect(field(page)).toHaveValue('')
  await expect(comments(page).getByRole('listitem')).toHaveCount(1)
  await expect(comments(page).locator('.linkified-mention')).toHaveText('@Ben')
  await expect(post(page).getByRole('button', { name: '1 comment' })).toBeVisible()
  expect(await accessibilityFaults(page)).toEqual([])

  await comments(page).getByRole('button', { name: 'Delete this' }).click()
  await page.getByRole('button', { name: 'Remove' }).click()
  await expect(post(page).getByRole('button', { name: '0 comments' })).toBeVisible()

  // Whoever is muted is gone everywhere.
  await post(page).getByRole('button', { name: 'Hide everything from Ben' }).click()
  await page.getByRole('button', { name: 'Hide', exact: true }).click()
  await expect(page).not.toHaveURL(/comments/)
  // The same address that opened the post before now has to say that it is gone.
  await page.goto(`/#/app/communities/posts/comments?postId=${postId}`)
  await expect(page.getByText('It was removed a moment ago')).toBeVisible()
})

test('a member edits a post, reports another, and hears of what is gone', async ({ page }) => {
  const [ada, ben] = [
    await newMember({ preferences, nickname: 'Ada' }),
    await newMember({ preferences, nickname: 'Ben' }),
  ]
  const own = await write(ada, 'I went to the corner')
  await openPost(page, ada, own)
  await post(page).getByRole('button', { name: 'Edit this' }).click()
  const editor = page.getByRole('dialog', { name: 'Edit your post' })
  await editor.getByRole('textbox').fill('I went to the corner, and back')
  // The window that is closed by the end of the app finds its words again.
  await hasStoredDraft(page, 'I went to the corner, and back')
  await page.reload()
  await post(page).getByRole('button', { name: 'Edit this' }).click()
  await expect(editor.getByRole('textbox')).toHaveValue('I went to the corner, and back')
  expect(await accessibilityFaults(page)).toEqual([])
  // Saving an edit uses the same path as a new post. After the error the editor must still be open
  // with its words, because the next attempt presses Save changes without filling it again.
  await nextReply('/groups/post', { to: ada, status: 500 })
  await editor.getByRole('button', { name: 'Save changes' }).click()
  await agree(page)
  // The edit reaches the server and only the reply is lost, so the editor has to close as after a
  // normal success.
  await nextReply('/groups/post', { to: ada, lost: 'reply' })
  await editor.getByRole('button', { name: 'Save changes' }).click()
  await expect(editor).toBeHidden()
  await expect(post(page)).toContainText('I went to the corner, and back')

  const [unkind, gone] = [await write(ben, 'Something unkind'), await write(ben, 'Something short')]
  await page.evaluate((id) => (location.hash = `/app/communities/posts/comments?postId=${id}`), unkind)
  await post(page).getByRole('button', { name: 'Report this' }).click()
  await page.getByPlaceholder('What is wrong with it?').fill('It hurts')
  await page.getByRole('dialog').getByRole('button', { name: 'Report' }).click()
  await expect(page.getByText('Thank you for telling us')).toBeVisible()
  await agree(page)
  await expect(post(page)).toContainText('I went to the corner, and back')
  // After the report the app returns to the post that was open before. The dollar sign keeps a
  // longer id from matching: with 12, the address may not end in 123.
  await expect(page).toHaveURL(new RegExp(`postId=${own}$`))

  await page.evaluate((id) => (location.hash = `/app/communities/posts/comments?postId=${id}`), gone)
  // The post has to be on the screen before its author archives it. Otherwise the app would find
  // it gone on opening, and the failed like would not be tried.
  await expect(post(page)).toContainText('Something short')
  await postAs(ben, '/groups/post/archive', { postId: gone })
  await post(page).getByRole('button', { name: 'Like this' }).click()
  await expect(page.getByText('your like couldn’t reach it')).toBeVisible()
  await agree(page)
  await expect(post(page)).toContainText('I went to the corner, and back')
})
