import { expect, test, type Page } from '@playwright/test'
import { newMember, requestsOf } from '../support/server.ts'
import { openWithSession } from '../support/session.ts'

const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name, exact: true })
const tab = (page: Page, name: string) => page.getByRole('tab', { name, exact: true })

test('a mood told on Home counts among the skills; the way back from there leads to where they were opened', async ({
  page,
}) => {
  const member = await newMember({ preferences: { completed_relax_intro: 'true' } })
  await openWithSession(page, member, { asksForMood: true })
  await page.getByRole('slider', { name: 'Your mood' }).press('End')
  await button(page, 'Done').click()
  // The Me tab shows the levels that the app knows when it opens.
  await expect.poll(() => requestsOf(member, '/skills/context')).toHaveLength(1)
  await tab(page, 'Me').click()
  await button(page, 'Skills').click()
  await expect(page.getByRole('heading', { name: 'Daily habits' })).toContainText('Level 1')

  await tab(page, 'Explore').click()
  await tab(page, 'Me').click()
  await expect(button(page, 'Your account')).toBeVisible()
  await expect(button(page, 'Go back')).toHaveCount(0)

  await tab(page, 'Explore').click()
  await button(page, 'Tools').click()
  await button(page, 'Relax').click()
  await button(page, /See your skills$/).click()
  await expect(page.getByRole('heading', { name: 'Daily habits' })).toBeVisible()
  await button(page, 'Go back').click()
  await expect(page.getByRole('heading', { name: 'Relax', exact: true })).toBeVisible()
})
