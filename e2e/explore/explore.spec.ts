/*
 * Walks through Explore and its two pages, collections and tools, with a working server, with
 * failing replies and without a network. The first test is about the way through the screens and
 * back, the second about what is shown when collections are missing, the third about which tools
 * open offline. Each starts with a new member, whose context or preferences decide which tools and
 * introductions appear.
 */
import { expect, test, type Page } from '@playwright/test'
import { accessibilityFaults } from '../support/accessibility.ts'
import { newMember, nextReply, requestsOf } from '../support/server.ts'
import { openWithSession } from '../support/session.ts'

const tab = (page: Page, name: string) => page.getByRole('tab', { name, exact: true })
const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true })

test('Explore offers the collections and, on a page of the same screen, the tools', async ({ page }) => {
  const member = await newMember()
  await openWithSession(page, member)
  await tab(page, 'Explore').click()
  await expect(page.getByRole('heading', { name: 'Every day' })).toBeVisible()
  await expect(button(page, 'Untangle your thoughts')).toBeVisible()
  expect(await accessibilityFaults(page)).toEqual([])

  await button(page, 'Tools').click()
  await expect(page).toHaveURL(/\/app\/tools$/)
  const tools = page.getByTestId(/^tool-/)
  // The array fixes the order as well as the number: six and three make nine tools.
  await expect(tools).toHaveText([
    ...['Relax', 'Guided journeys', 'Thoughts', 'Hope', 'Daily habits', 'Goals'],
    ...['Circle of support', 'Calm reminders', 'Sleep routine'],
  ])
  expect(await accessibilityFaults(page)).toEqual([])

  await button(page, 'Collections').click()
  await button(page, 'Untangle your thoughts').click()
  await expect(page).toHaveURL(/\/app\/collection\/3$/)
  await button(page, 'Go back').click()
  await expect(page).toHaveURL(/\/app\/explore$/)
  await expect(button(page, 'Untangle your thoughts')).toBeVisible()
  // One step back from Explore leads to Home, so neither the tools nor the collection may leave an
  // entry of their own in between.
  await page.goBack()
  await expect(tab(page, 'Home')).toHaveAttribute('aria-selected', 'true')
  // Counts the requests of the whole visit, in which the collections are shown three times: at
  // first, after the tools and after the single collection.
  await expect.poll(() => requestsOf(member, '/v1/collectioncategories')).toHaveLength(6)
})

test('shows what there is when the collections cannot be had', async ({ page, context }) => {
  // With hope switched off, one of the nine tools is missing, which gives the 8 expected below.
  const member = await newMember({ context: { featureContext: { activeToolsHope: false } } })
  await openWithSession(page, member)
  // Both failures have to be in place before Explore is opened, because opening it is what asks
  // for the collections.
  await nextReply('/v1/collections/featured', { to: member, status: 404 })
  await nextReply('/v1/collectioncategories', { to: member, status: 500 })
  await tab(page, 'Explore').click()
  await expect(page.getByText('can’t be shown right now')).toBeVisible()

  await button(page, 'Tools').click()
  await expect(page.getByTestId(/^tool-/)).toHaveCount(8)
  await context.setOffline(true)
  // Waits until the app itself has noticed the loss. A click before that could still bring the
  // message for a failing server.
  await expect(page.getByText('You’re offline', { exact: true })).toBeVisible()
  await button(page, 'Collections').click()
  await expect(page.getByText('Connect to the internet to see the collections')).toBeVisible()
})

test('a tool leads back to the tools; without a network only the hope board stays closed', async ({
  page,
  context,
}) => {
  // With the introduction marked as done, Goals opens straight away and no window stands between
  // the tools and its address.
  await openWithSession(page, await newMember({ preferences: { completed_goals_intro: 'true' } }))
  await tab(page, 'Explore').click()
  await button(page, 'Tools').click()
  await context.setOffline(true)
  await expect(page.getByText('You’re offline', { exact: true })).toBeVisible()
  await button(page, 'Hope').click()
  await expect(page.getByText('open your hope board')).toBeVisible()
  await button(page, 'OK, got it').click()
  await button(page, 'Goals').click()
  await expect(page).toHaveURL(/\/app\/goals$/)
  await page.goBack()
  await expect(page).toHaveURL(/\/app\/tools$/)
})
