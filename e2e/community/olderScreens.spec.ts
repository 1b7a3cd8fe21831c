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
  await page.reload()

  await page.getByRole('button', { name: 'Older comments' }).click()
  const field = screen.getByRole('textbox')
  await expect(screen.getByRole('heading', { name: 'Comments', exact: true })).toBeVisible()
  await field.fill('Good for you')
  await field.press('End')
  await screen.getByRole('button', { name: 'Post', exact: true }).click()
  await expect(screen.getByRole('article').filter({ hasText: 'Good for you' })).toContainText('Ann')
  expect(await accessibilityFaults(page, '[role=dialog] .screen-page')).toEqual([])
})
