import { expect, type Page } from '@playwright/test'
import type { MadeMember } from '../../server/testing/newMember.ts'
import { accessibilityFaults } from '../support/accessibility.ts'
import { choosePicture } from '../support/picture.ts'
import { newMember, nextReply, requestsOf } from '../support/server.ts'
import { openWithSession } from '../support/session.ts'
import { test } from '../support/test.ts'

const tab = (page: Page, name: string) => page.getByRole('tab', { name, exact: true })
const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name, exact: true })
const press = (page: Page, name: string | RegExp) => button(page, name).click()
const heading = (page: Page, name: string) => page.getByRole('heading', { name, exact: true })
/** It is featured, too. */
const openHardDay = (page: Page) => button(page, 'After a hard day').first().click()
const scrolled = (page: Page) =>
  page.evaluate(() => [...document.querySelectorAll('[data-scroller]')].at(-1)!.scrollTop)

/** What the items of collections have counted as. */
const counted = async (member: MadeMember) => {
  const sent = await requestsOf(member, '/account/activity/v2')
  // The visit itself has none.
  return sent
    .map(({ body }) => (body as { metadata: { itemType: string } }).metadata.itemType)
    .filter(Boolean)
}

test('a collection is heard, read and done, and found as it was left; all of it stands in the history', async ({
  page,
}) => {
  test.slow()
  const preferences = { completed_relax_intro: 'true', completed_rethink_intro: 'true' }
  const member = await newMember({ preferences })
  await openWithSession(page, member)
  await tab(page, 'Explore').click()
  await openHardDay(page)
  await press(page, 'Start Put the day down')
  await expect(button(page, 'Pause Put the day down')).toBeVisible()
  expect(await accessibilityFaults(page)).toEqual([])

  const place = await scrolled(page)
  await press(page, 'Read the text: Put the day down')
  await expect(page.getByRole('article')).toContainText('And this day is allowed to end.')
  expect(await accessibilityFaults(page)).toEqual([])
  await press(page, 'Done')
  await expect(button(page, 'Start Put the day down')).toBeVisible()
  await expect.poll(() => scrolled(page)).toBe(place)

  await press(page, 'How are you feeling?')
  await page.getByRole('slider', { name: 'Your mood' }).press('End')
  await press(page, 'Done')
  await press(page, /Tighten and let go$/)
  await expect(heading(page, 'Tighten and let go')).toBeVisible()
  await press(page, 'Go back')
  await press(page, /Journal$/)
  await expect(heading(page, 'Thoughts')).toBeVisible()
  await expect(page).toHaveURL(/thoughts/)
  await page.goBack()
  await expect(heading(page, 'After a hard day')).toBeAttached()
  await expect.poll(() => requestsOf(member, '/v1/collections/10')).toHaveLength(1)

  await press(page, 'Ten minutes outside')
  await expect(page).toHaveURL(/\/collection\/related\/7$/)
  await expect(page.getByText('Daylight sets the clock')).toBeVisible()
  await press(page, 'Go back')
  await expect(button(page, 'Start Put the day down')).toBeVisible()
  await press(page, 'Go back')
  await tab(page, 'Me').click()
  const history = page.getByRole('main')
  await expect(history).toContainText('Looked at “After a hard day”')
  await expect(history).toContainText('Looked at “Ten minutes outside”')
  await expect(history).toContainText('Listened to “Put the day down”')
})

test('without a network a collection says so and steps back; one that cannot be had says that too', async ({
  page,
  context,
}) => {
  const member = await newMember()
  await openWithSession(page, member)
  await tab(page, 'Explore').click()
  await nextReply('/v1/collections/10/content', { to: member, status: 500 })
  await openHardDay(page)
  await expect(page.getByText('This page can’t be shown right now.')).toBeVisible()
  await press(page, 'Go back')
  await openHardDay(page)
  await press(page, 'Read the text: Put the day down')

  await context.setOffline(true)
  await expect(page.getByText('You’re offline', { exact: true })).toBeVisible()
  await press(page, 'Go back')
  await expect(page.getByText('Connect to the internet to open this collection.')).toBeVisible()
  await press(page, 'OK, got it')
  await expect(page).toHaveURL(/\/app\/explore$/)
})

test('a collection that is slow to come can be left; an exercise and a chat group it leads to count as its items', async ({
  page,
}) => {
  test.slow()
  const preferences = {
    completed_relax_intro: 'true',
    completed_breathe_intro: 'true',
    completed_social_intro: 'true',
  }
  const member = await newMember({ nickname: 'Kestrel', preferences })
  await page.clock.install()
  await openWithSession(page, member)
  await tab(page, 'Explore').click()
  await nextReply('/v1/collections/8/content', { to: member, delay: 60_000 })
  await press(page, 'A pause in a full day')
  await expect(heading(page, 'A pause in a full day')).toBeAttached()
  await press(page, 'Go back')

  await press(page, 'A pause in a full day')
  await press(page, /Deep breathing$/)
  await page.getByLabel('Length of a breath').selectOption('5 seconds')
  await press(page, /^Start/)
  await expect(page.getByRole('log')).toHaveText('Breathe in')
  await page.clock.fastForward(45_000)
  await expect(button(page, /Deep breathing$/)).toBeVisible({ timeout: 30_000 })
  await press(page, 'Go back')

  await press(page, 'When worry keeps you awake')
  await press(page, /Night owls$/)
  for (let rule = 1; rule < 5; rule++) await press(page, 'Next')
  await press(page, 'OK, got it')
  await expect(page).toHaveURL(/groups\/posts/)
  await expect.poll(() => counted(member)).toEqual(expect.arrayContaining(['MEDITATION', 'CHAT_GROUP']))
})

test('communities, tools and the hope board lead back to their collection; what is done there counts once', async ({
  page,
}) => {
  test.slow()
  const today = new Date().toISOString().slice(0, 10)
  const member = await newMember({
    preferences: {
      completed_hope_intro: 'true',
      completed_social_intro: 'true',
      viewed_community_rules: 'true',
      last_viewed_community_rules: today,
    },
  })
  await openWithSession(page, member)
  await tab(page, 'Explore').click()
  await press(page, 'When you feel alone')
  await press(page, /Missing someone$/)
  await expect(page.getByRole('list', { name: 'From the communities' })).toBeVisible()
  await press(page, 'Go back')
  await press(page, /Circle of support$/)
  await expect(button(page, 'Start')).toBeVisible()
  await press(page, 'Go back')
  await expect(heading(page, 'When you feel alone')).toBeAttached()
  await expect.poll(() => counted(member)).toEqual(['TOOL_KIT'])
  await press(page, 'Go back')

  await openHardDay(page)
  await press(page, /Your hope board$/)
  await press(page, 'Add to your hope board')
  await press(page, 'Add words or a picture')
  await choosePicture(page)
  await press(page, 'Put it on my board')
  await expect(page.getByRole('article').getByRole('img')).toBeVisible()
  await expect(page.getByRole('dialog')).toHaveCount(0)
  await press(page, 'Go back')
  await expect(heading(page, 'After a hard day')).toBeAttached()
  await expect.poll(() => counted(member)).toEqual(['TOOL_KIT', 'HOPE'])
})
