/*
 * Drives the older community screens from the style library, where a button opens each of them as
 * a dialog. The first test finds a group, then writes and edits a comment; the second pages
 * through posts, sorts them and tries the windows for sharing and writing. Locators are looked up
 * anew at each use, so one for the dialog serves several screens and outlives a reload.
 * Accessibility is checked at each stage, while the screen or window in question is open.
 */
import { expect, test } from '@playwright/test'
import { accessibilityFaults } from '../support/accessibility.ts'
import { openStyleLibrary } from '../support/styleLibrary.ts'

const preferences = {
  viewed_community_rules: 'true',
  last_viewed_community_rules: new Date().toISOString().slice(0, 10),
}

test('the older screens of the communities find a group, and show a post with its comments', async ({
  page,
}) => {
  await openStyleLibrary(page, { preferences, nickname: 'Ann' })
  const screen = page.getByRole('dialog')
  await page.getByRole('button', { name: 'Older groups' }).click()
  await expect(screen.getByRole('button', { name: /^Ann/ })).toBeVisible()
  await screen.getByRole('button', { name: 'Groups', exact: true }).click()
  await screen.getByLabel('Search for a group').fill('owl')
  await expect(screen.getByRole('button', { name: /^Night owls/ })).toBeVisible()
  expect(await accessibilityFaults(page)).toEqual([])
  await screen.getByRole('button', { name: 'I have a code' }).click()
  await page.getByRole('textbox', { name: 'Group code' }).fill('nothing')
  await page.keyboard.press('Enter')
  await expect(page.getByText('No group has this code')).toBeVisible()
  // The reload closes whatever is open, so that the library's own buttons can be reached again.
  await page.reload()

  await page.getByRole('button', { name: 'Older comments' }).click()
  const field = screen.getByRole('textbox')
  await expect(screen.getByRole('heading', { name: 'Comments', exact: true })).toBeVisible()
  await field.fill('Good for you')
  // The fill above sets the text without any key press. End adds a real one and leaves the text as
  // it is.
  await field.press('End')
  await screen.getByRole('button', { name: 'Post', exact: true }).click()
  await expect(screen.getByRole('article').filter({ hasText: 'Good for you' })).toContainText('Ann')
  // The selector narrows the check to the page inside the dialog and leaves out the library behind
  // it.
  expect(await accessibilityFaults(page, '[role=dialog] .screen-page')).toEqual([])

  await page.getByRole('button', { name: 'Edit my comment' }).click()
  const editor = page.getByRole('dialog', { name: 'Edit your comment' })
  await editor.getByRole('textbox').fill('Good for all of us')
  expect(await accessibilityFaults(page)).toEqual([])
  await editor.getByRole('button', { name: 'Save changes' }).click()
  await expect(editor).toBeHidden()
  // The article is found by its new words, so this passes only once the edit shows in the list and
  // still carries the author's name.
  await expect(screen.getByRole('article').filter({ hasText: 'Good for all of us' })).toContainText('Ann')
})

test('the older screen of a community shows more posts, lists them by their likes, and has its windows', async ({
  page,
}) => {
  await openStyleLibrary(page, { preferences, nickname: 'Ann' })
  await page.getByRole('button', { name: 'Older posts' }).click()
  const screen = page.getByRole('dialog', { name: 'Gratitude' })
  const posts = screen.getByRole('article')
  await expect(posts).toHaveCount(25)
  expect(await accessibilityFaults(page)).toEqual([])
  await screen.getByRole('button', { name: 'Show more' }).click()
  // A bare count doesn't wait, so it is asked again until the next posts have joined the first 25.
  await expect.poll(() => posts.count()).toBeGreaterThan(25)

  const hot = screen.getByRole('button', { name: 'Hot', exact: true })
  await hot.click()
  await expect(hot).toHaveAttribute('aria-current', 'page')
  await screen.getByRole('button', { name: 'Top', exact: true }).click()
  // Texts are read at once, perhaps while the old list is still there, so the whole block repeats
  // until it holds. Exactly 25 means that sorting starts again from the first portion, although
  // more were shown before. The copy is sorted from high to low: 9, 4, 4 equals its copy and
  // passes, 4, 9 doesn't.
  await expect(async () => {
    const likes = (await posts.getByRole('button', { name: /^Like this/ }).allInnerTexts()).map(Number)
    expect(likes).toHaveLength(25)
    expect(likes).toEqual(likes.toSorted((one, other) => other - one))
  }).toPass()

  await screen.getByRole('button', { name: 'Share a step' }).click()
  await page.getByLabel('Your step').selectOption('Walk around the block')
  expect(await accessibilityFaults(page)).toEqual([])
  await page.getByRole('button', { name: 'Share this step' }).click()
  await screen.getByRole('group', { name: 'Windows' }).getByRole('button', { name: 'Write a post' }).click()
  const editor = page.getByRole('dialog', { name: 'Write a post' })
  // One character over the limit of 500 is the shortest text that has to bring the warning.
  await editor.getByRole('textbox').fill('a'.repeat(501))
  await expect(editor.getByText('Please use 500 characters or fewer')).toBeVisible()
  expect(await accessibilityFaults(page)).toEqual([])
})
