import { expect, type Page } from '@playwright/test'
import type { ActivityContext } from '../../www/js/clientservices/activities/activity.ts'
import { accessibilityFaults } from '../support/accessibility.ts'
import { contextOf, newMember, nextReply } from '../support/server.ts'
import { atHome, openWithSession } from '../support/session.ts'
import { test } from '../support/test.ts'

const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name, exact: true })

test('a downloaded exercise plays offline and under a locked screen, and counts once', async ({
  page,
  phone,
}) => {
  test.slow()
  const member = await newMember()
  await openWithSession(page, member)
  await page.getByRole('tab', { name: 'Explore' }).click()
  await button(page, 'Tools').click()
  await button(page, 'Relax').click()
  await button(page, 'OK, got it').click()
  await expect(button(page, 'Slow breaths')).toBeVisible()
  expect(await accessibilityFaults(page)).toEqual([])

  await button(page, 'Slow breaths').click()
  await page.getByLabel('Background sound').selectOption('Campfire')
  expect(await accessibilityFaults(page)).toEqual([])
  await button(page, 'Download').click()
  await expect(button(page, /^Downloaded/)).toBeVisible()
  expect([...phone.files.keys()]).toEqual(['meditations/slow-breaths.mp3'])

  await phone.setOnline(false)
  await button(page, /^Start/).click()
  await expect(button(page, 'Pause')).toBeVisible({ timeout: 10_000 })
  expect(await accessibilityFaults(page)).toEqual([])
  await expect.poll(() => phone.card.content.title).toBe('Slow breaths')
  await phone.leaveApp()
  phone.card.press('pause')
  await expect.poll(() => phone.card.state).toBe('paused')
  phone.card.press('play')
  await expect.poll(() => phone.card.state).toBe('playing')
  await phone.returnToApp()
  await expect(page.getByRole('timer')).toHaveText(/^02:0/)
  await button(page, 'skip').click()

  await expect(page.getByRole('heading', { name: 'Relax' })).toBeVisible({ timeout: 25_000 })
  await phone.setOnline(true)
  const completed = async () => {
    const { dailyActivities } = (await contextOf(member)).activityContext as ActivityContext
    return dailyActivities?.COMPLETED_CALM_BREATHE?.length
  }
  await expect.poll(completed).toBe(1)
  await button(page, 'Go back').click()
  await expect(button(page, 'Relax')).toBeVisible()
})

test('the exercises come as soon as there is a network', async ({ page, context }) => {
  await openWithSession(page, await newMember({ preferences: { completed_relax_intro: 'true' } }))
  await atHome(page)
  await page.waitForLoadState('networkidle')
  await context.setOffline(true)
  await page.evaluate(() => void (location.hash = '/app/relax'))
  await expect(page.getByText('You’re offline')).toBeVisible()
  await context.setOffline(false)
  await expect(button(page, 'Slow breaths')).toBeVisible()
})

test('a tool greets nobody as new before it knows them', async ({ page }) => {
  const member = await newMember({ preferences: { completed_relax_intro: 'true' } })
  await nextReply('/account/context', { to: member, delay: 1500 })
  const context = page.waitForResponse('**/account/context')
  await openWithSession(page, member)
  await page.getByRole('tab').first().waitFor()
  await page.goto('/#/app/relax')
  await expect(page.getByRole('heading', { name: 'Relax' })).toBeVisible()
  await context
  await expect(button(page, 'Slow breaths')).toBeVisible()
  await expect(page.getByRole('dialog')).toHaveCount(0)
})
