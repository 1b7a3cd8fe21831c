import { expect, type Page } from '@playwright/test'
import { accessibilityFaults } from '../support/accessibility.ts'
import { newMember, nextReply, requestsOf } from '../support/server.ts'
import { atHome, hasStoredDraft, openWithSession } from '../support/session.ts'
import { test } from '../support/test.ts'

const next = (page: Page) => page.getByRole('button', { name: 'Next', exact: true })
const search = (page: Page) => page.getByRole('searchbox', { name: 'Search for your health plan' })

/** From Home to the question for the plan. */
async function goToHealthPlan(page: Page) {
  await page.getByRole('button', { name: 'Therapy from home' }).click()
  await page.getByRole('dialog').getByRole('button', { name: 'Get started' }).click()
  await page.getByRole('button', { name: 'Begin' }).click()
  await page.getByText('None of these').click()
  await page.getByRole('button', { name: 'Continue' }).click()
  await page.getByLabel('State', { exact: true }).selectOption('Oregon')
  await next(page).click()
}

test('a health plan is found and told about by keyboard, and nothing typed gets lost', async ({ page }) => {
  const member = await newMember()
  await page.addInitScript(() => Object.assign(globalThis, { webDebug: true }))
  await openWithSession(page, member)
  await atHome(page)
  await goToHealthPlan(page)
  await expect(search(page)).toBeFocused()

  // The slow reply to the first letters must not replace what the whole name has found.
  await nextReply('/organizations/search-eligibility/carrier', { to: member, delay: 1500 })
  await page.keyboard.type('blue')
  await page.waitForTimeout(700)
  await search(page).fill('juniper')
  const plans = page.getByRole('listitem').getByRole('button')
  await expect(plans).toHaveText(['Juniper Health', 'Juniper Health Advantage'])
  await page.waitForTimeout(1200)
  await expect(plans).toHaveCount(2)
  await expect(next(page)).toBeDisabled()
  await plans.first().press('Enter')
  expect(await accessibilityFaults(page)).toEqual([])

  // From the heading of the card on, every field and its explanation follow by the tab key.
  const answers = [
    'JH-7',
    '',
    'G-9',
    '',
    'Robin',
    'Vale',
    '02291988',
    'Non',
    '',
    '4155550123',
    '1 Elm St',
    'Salem',
    '',
    '97301',
  ]
  for (const answer of answers) {
    await page.keyboard.press('Tab')
    if (answer) await page.keyboard.type(answer)
  }
  await nextReply('/account/insurance', { to: member, status: 500 })
  await page.keyboard.press('Enter')
  await page.getByRole('alertdialog').getByRole('button').click()
  await next(page).click()
  await expect(page.getByRole('heading', { name: 'Who would you like to talk to?' })).toBeVisible()
  const saved = (await requestsOf(member)).filter(({ path }) => path.endsWith('/account/insurance'))
  expect(saved.at(-1)!.body).toEqual({
    ...{ firstName: 'Robin', lastName: 'Vale', birthDate: Date.UTC(1988, 1, 29), gender: 'NON_BINARY' },
    ...{ phone: '4155550123', memberId: 'JH-7', groupPolicyId: 'G-9', insuranceCarrierId: 801 },
    location: { address: '1 Elm St', city: 'Salem', state: 'OR', postalCode: '97301' },
  })

  await page.getByRole('button', { name: 'Go back' }).click()
  await expect(search(page)).toHaveValue('Juniper Health')
  await page.getByLabel('City').fill('Portland')
  await hasStoredDraft(page, 'Portland')
  await page.goto('/')
  await atHome(page)
  await goToHealthPlan(page)
  await expect(search(page)).toHaveValue('Juniper Health')
  await expect(page.getByLabel('City')).toHaveValue('Portland')
  await page.getByLabel('City').fill('')
  await search(page).press('Enter')
  await expect(search(page)).toBeFocused()
  await page.getByRole('button', { name: 'Clear the search' }).click()
  await expect(page.getByLabel('City')).toBeHidden()
  await expect(next(page)).toBeDisabled()
})
