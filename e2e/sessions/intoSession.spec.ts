import { expect, type Page } from '@playwright/test'
import { newMember, requestsOf } from '../support/server.ts'
import { atHome, openWithSession } from '../support/session.ts'
import { test } from '../support/test.ts'

const DASS = 6
const press = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).click()

async function sign(page: Page) {
  const agreements = page.getByRole('dialog', { name: 'Agreements' })
  const open = agreements.getByRole('switch', { checked: false })
  await expect(open).toHaveCount(3)
  while (await open.count()) await open.first().click()
  await agreements.getByRole('textbox').fill('Robin Meadows')
}

async function answer(page: Page, first: number, last: number) {
  for (let place = first; place <= last; place++) {
    await expect(page.locator('.counter-label')).toHaveText(new RegExp(`^0?${place}/`))
    await page.getByRole('option').first().click()
  }
}

test('on the way to a therapist, members sign and answer what is due, also when the app ends in between', async ({
  page,
  phone,
}) => {
  test.slow()
  const member = await newMember({
    careTeam: ['Ines'],
    agreementsWait: true,
    questionnaires: [DASS],
    appointments: [{ startsIn: 5, with: 'Ines', duration: 50 }],
  })
  await openWithSession(page, member)
  await atHome(page)
  await press(page, 'Join now')
  await sign(page)

  page = await phone.startApp()
  await page.getByRole('tab', { name: /Care team/ }).click()
  const task = page.getByRole('listitem').filter({ hasText: 'Stillwater Care' })
  await expect(task).toBeVisible()
  await press(page, 'Join now')
  await sign(page)
  await press(page, 'Continue')
  const form = page.getByRole('dialog', { name: 'Before you begin' })
  await form.getByLabel('Where are you right now?').fill('12 Maple Street')
  await phone.pressBack()
  await expect(task).toBeHidden()
  await press(page, 'Join now')
  await expect(form.getByLabel('Where are you right now?')).toHaveValue('12 Maple Street')
  await form.getByLabel('City').fill('Madison')
  await form.getByLabel('State').selectOption('WI')
  await form.getByLabel('ZIP code').fill('53703')
  const number = form.getByLabel('Mobile number').first()
  await number.fill('+1 608 555 0123')
  await expect(number).toHaveValue('(608) 555-0123')
  await form.getByLabel('Name', { exact: true }).fill('Ada')
  await form.getByLabel('Mobile number').last().fill('6085550199')
  await form.getByLabel('Who they are to you').fill('Sister')
  await press(page, 'Go to my session')
  await press(page, 'Start now')
  await answer(page, 1, 3)
  await expect(page.locator('.counter-label')).toHaveText(/^04/)

  // What the server has is neither signed nor answered again.
  page = await phone.startApp()
  await press(page, 'Join now')
  await page.getByLabel('Where are you right now?').fill('12 Maple Street')
  await expect(page.getByLabel('Who they are to you')).toHaveValue('Sister')
  await press(page, 'Go to my session')
  await answer(page, 4, 14)
  await press(page, 'Continue')
  await answer(page, 15, 21)
  await press(page, 'Done')
  await expect(page.getByText('You’ll see each other as soon as you’re both here.')).toBeVisible()
  const signed = (await requestsOf(member, '/accounts/agreements')).filter(({ method }) => method === 'POST')
  expect(signed).toHaveLength(1)
})
