import { expect, test, type Page } from '@playwright/test'
import { accessibilityFaults } from '../support/accessibility.ts'
import { openStyleLibrary } from '../support/styleLibrary.ts'
import { drag, frames } from '../support/touches.ts'

test.beforeEach(({ page }) => openStyleLibrary(page))

const openPage = (page: Page, name: string) =>
  page.getByRole('group', { name: 'Pages' }).getByRole('button', { name }).click()

test('the pages of modals are accessible', async ({ page }) => {
  test.slow()
  const names = await page.getByRole('group', { name: 'Pages' }).getByRole('button').allInnerTexts()
  for (const name of names) {
    await openPage(page, name)
    await expect(page.getByRole('dialog')).toBeVisible()
    expect(await accessibilityFaults(page, '[aria-modal]')).toEqual([])
    await page.keyboard.press('Escape')
    await expect(page.getByRole('dialog')).toHaveCount(0)
  }
})

test('a long list draws what is in sight, and keeps the place when more comes in above', async ({ page }) => {
  await openPage(page, 'Long list')
  const list = page.getByRole('list', { name: 'Entries' })
  const scroller = page.getByRole('dialog').locator('[data-scroller]')
  await expect(list.getByText('Entry 3', { exact: true })).toBeInViewport()
  await scroller.evaluate((element) => element.scrollTo(0, 100_000))
  await expect(list.getByRole('listitem').first()).toHaveAttribute('aria-posinset', /^1\d{3}$/)
  expect(await list.getByRole('listitem').count()).toBeLessThan(30)

  // Until every row in sight has been measured.
  await frames(page)
  const tile = list.getByRole('listitem').nth(5)
  const [text, place] = [(await tile.getByRole('heading').textContent())!, (await tile.boundingBox())!.y]
  await page.getByRole('button', { name: '20 more at the start' }).click()
  const again = list.getByRole('listitem').filter({ has: page.getByText(text, { exact: true }) })
  await expect.poll(async () => (await again.boundingBox())?.y).toBe(place)
})

test('the focus goes on from the progress of a flow, and never starts again at the top', async ({ page }) => {
  await openPage(page, 'Progress')
  const flow = page.getByRole('dialog')
  await flow.getByRole('button', { name: 'Next' }).press('Enter')
  await expect(flow.getByRole('progressbar', { name: 'Step 2' })).toBeFocused()
  await page.keyboard.press('Escape')
  await expect(page.getByRole('button', { name: 'Progress' })).toBeFocused()

  const row = page.getByText('Second', { exact: true }).last()
  await row.getByRole('button', { name: 'Move up' }).press('Enter')
  await expect(row.getByRole('button', { name: 'Move down' })).toBeFocused()
  await page.getByRole('button', { name: 'Next page' }).press('Enter')
  await page.keyboard.press('Enter')
  await expect(page.getByRole('button', { name: 'Next page' })).toBeFocused()

  // Disabled on the last step.
  const next = page.getByRole('button', { name: 'Next', exact: true })
  for (let step = 1; step < 4; step++) await next.press('Enter')
  await expect(page.getByRole('heading', { level: 1 })).toBeFocused()
})

test('a drawer takes the focus and gives it back; one as high as its page covers it', async ({ page }) => {
  await page.getByRole('button', { name: 'Drawers' }).click()
  const opener = page.getByRole('button', { name: 'Before you sleep' })
  const drawer = page.getByRole('region', { name: 'Before you sleep' })
  await opener.press('Enter')
  await expect(drawer.getByRole('button', { name: 'Cancel' })).toBeFocused()
  await drawer.getByLabel('Your list').fill('Call the dentist')
  await drawer.getByRole('button', { name: 'Cancel' }).press('Enter')
  await expect(drawer).toBeHidden()
  await expect(opener).toBeFocused()
  await opener.press('Enter')
  await expect(drawer.getByLabel('Your list')).toHaveValue('Call the dentist')
  await drawer.getByRole('button', { name: 'Put it away' }).press('Enter')

  await page.getByRole('button', { name: 'Next step Walk around the block' }).press('Enter')
  await expect(page.getByRole('heading', { name: 'How hard was it?' })).toBeInViewport()
  await opener.focus()
  await expect(opener).not.toBeFocused()
  await page.getByRole('button', { name: 'Cancel' }).press('Enter')
  await expect(page.getByRole('button', { name: 'Next step Walk around the block' })).toBeFocused()
  await opener.focus()
  await expect(opener).toBeFocused()
})

test('what is new comes by pulling the content down, or by a key', async ({ page }) => {
  await openPage(page, 'Chat')
  const scroller = page.getByRole('dialog').locator('[data-scroller]')
  const earlier = page.getByText('An earlier message')
  await expect(page.getByText('I’m here until noon')).toBeInViewport()
  await pull(page, 200)
  await scroller.evaluate((element) => element.scrollTo(0, 0))
  await pull(page, 60)
  await expect(earlier).toHaveCount(0)
  await pull(page, 200)
  await expect(earlier).toHaveCount(1)
  await page.getByRole('button', { name: 'Earlier messages' }).press('Enter')
  await expect(earlier).toHaveCount(2)
})

test('a message that is too long stays whole, and is sent once it fits', async ({ page }) => {
  await openPage(page, 'Chat')
  const field = page.getByRole('textbox', { name: 'Write to Ana' })
  const text = 'a'.repeat(2001)
  await field.fill(text)
  await expect(field).toHaveAccessibleDescription(/at most 2000 characters/)
  await field.press('Control+Enter')
  await page.getByRole('button', { name: 'Send' }).tap({ force: true })
  await expect(field).toHaveValue(text)
  await field.press('Backspace')
  await expect(field).toHaveAccessibleDescription('0')
  await field.press('Control+Enter')
  await expect(field).toHaveValue('')
})

test('a chat leaves the place of who reads further up, and tells what has come', async ({ page }) => {
  await openPage(page, 'Chat')
  const field = page.getByRole('textbox', { name: 'Write to Ana' })
  const oneLine = (await field.boundingBox())!.height
  await field.fill('Five\nlines\nand\nthen\nit\nscrolls,\nhowever\nlong')
  expect((await field.boundingBox())!.height).toBeLessThan(4 * oneLine)
  await page.getByRole('button', { name: 'Send' }).tap()
  await expect(field).toBeFocused()
  await expect(field).toHaveValue('')

  await expect(page.getByRole('status').filter({ hasText: 'Ana is writing' })).toBeVisible()
  await page
    .getByRole('dialog')
    .locator('[data-scroller]')
    .evaluate((element) => element.scrollBy(0, -900))
  await expect(
    page.locator('[aria-live=polite]', { hasText: 'Ana: Thank you for telling me.' }),
  ).toBeAttached()
  const answer = page.getByRole('listitem').filter({ hasText: 'Thank you for telling me.' })
  await expect(answer).not.toBeInViewport()
  await page.getByRole('button', { name: 'New messages', exact: true }).tap()
  await expect(answer).toBeInViewport()
})

const pull = (page: Page, way: number) => drag(page, [200, 300], [0, way])
