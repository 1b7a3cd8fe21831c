/*
 * Opens the sample overlays of the style library and checks how they stack, close, report and hand
 * back the focus. A sample button opens an overlay, and the status beside it, `answer`, shows the
 * result once it has closed. The tests close overlays by Escape, a step back, a tap beside the box
 * or a button, and look at the focus afterwards, since a keyboard user depends on it. The last
 * test imitates a soft keyboard to see that the field and the foot of a modal stay visible.
 */
import { expect, test, type Page } from '@playwright/test'
import { openStyleLibrary } from '../support/styleLibrary.ts'

/** The element that has the focus. */
const focused = (page: Page) => page.locator(':focus')

test.beforeEach(async ({ page }) => {
  await openStyleLibrary(page)
  await page.getByRole('group', { name: 'Overlays' }).scrollIntoViewIfNeeded()
})

function samplesOf(page: Page) {
  const samples = page.getByRole('group', { name: 'Overlays' })
  return {
    sample: (name: string) => samples.getByRole('button', { name }),
    answer: samples.getByRole('status'),
  }
}

test('a modal over a modal and an alert over both can be used by keyboard alone', async ({ page }) => {
  const { sample, answer } = samplesOf(page)
  await sample('Editor').focus()
  await page.keyboard.press('Enter')
  const editor = page.getByRole('dialog', { name: 'Your goal' })
  await expect(editor).toBeFocused()
  await editor.getByLabel('Goal').fill('Sleep at ten')
  // From the field, Tab reaches “How to choose a goal”, which opens the second modal under the
  // same name.
  await page.keyboard.press('Tab')
  await page.keyboard.press('Enter')
  await expect(page.getByRole('dialog', { name: 'How to choose a goal' })).toBeFocused()
  await page.keyboard.press('Tab')
  await page.keyboard.press('Enter')
  await expect(page.getByRole('alertdialog')).toBeFocused()
  // While the alert is open, both modals must lie within something `inert`, out of reach for keys
  // and screen readers.
  await expect(page.locator('[role=dialog]:not([inert] *)')).toHaveCount(0)

  await page.keyboard.press('Escape')
  // Escape closes only the topmost overlay, and the focus returns to the button that had opened
  // it.
  await expect(focused(page)).toHaveText('One more tip')
  await page.keyboard.press('Escape')
  await expect(focused(page)).toHaveText('How to choose a goal')
  await editor.getByRole('button', { name: 'Send' }).press('Enter')
  await expect(answer).toHaveText('Editor: Sleep at ten')
  await expect(sample('Editor')).toBeFocused()
})

test('overlays close by every way, tell their result once and leave the page as it was', async ({ page }) => {
  const { sample, answer } = samplesOf(page)
  await sample('Editor').click()
  await expect(page.getByRole('dialog', { name: 'Your goal' })).toBeFocused()
  await page.goBack()
  await expect(answer).toHaveText('Editor: dismissed')

  await sample('Question').click()
  await page.getByRole('dialog', { name: 'Are you sure?' }).press('Tab')
  // For a moment, no tap counts: it may be the second half of the one that opened the box.
  await page.locator('.backdrop').click({ position: { x: 5, y: 5 } })
  await expect(answer).toHaveText('Question: dismissed')

  // What a member wrote is never markup.
  await sample('Bottom sheet').click()
  // Were the name read as markup, the button would be called “Share with Ana” and not be found.
  await page.getByRole('button', { name: 'Share with <b>Ana</b>' }).click()
  await expect(answer).toHaveText('Bottom sheet: Share with <b>Ana</b>')
  await expect(sample('Bottom sheet')).toBeFocused()

  // It shows for less than a second: the clock stands until it has been seen.
  await page.clock.install()
  // The clock can only be paused at a time still to come, hence the minute ahead. From there
  // `runFor` lets just 100 milliseconds pass, too few for the overlay to go.
  await page.clock.pauseAt(Date.now() + 60_000)
  await sample('Loading').click()
  await page.clock.runFor(100)
  await expect(page.getByRole('dialog', { name: 'Saving…' })).toBeFocused()
  await page.clock.resume()
  await expect(answer).toHaveText('Loading: done')

  // Classes ending in “-open” mark the body while something lies over the page; one left behind
  // would show here.
  await expect(page.locator('body')).not.toHaveClass(/-open/)
})

test('a step back closes what lies over the very first page, and only the next one leaves', async ({
  context,
}) => {
  // The page opened before each test already has a history. A new one has only about:blank before
  // the library, which is where the second step back must lead.
  const page = await context.newPage()
  await page.goto('/#/app/style-library')
  await samplesOf(page).sample('Alert').click()
  await expect(page.getByRole('alertdialog')).toBeFocused()
  await page.goBack()
  await expect(page.getByRole('alertdialog')).toBeHidden()
  await expect(samplesOf(page).answer).toHaveText('Alert: done')
  await page.goBack()
  await expect(page).toHaveURL('about:blank')
})

test('the field that is written in stays in sight above the soft keyboard', async ({ page }) => {
  const raiseKeyboard = (height: number) =>
    page.evaluate((height) => {
      const value = window.innerHeight - height
      // Only the visible height shrinks, as under a keyboard that covers the page: a window of 800
      // with a keyboard of 300 leaves 500. It must stay configurable, or the second call, with
      // height 0, would throw.
      Object.defineProperty(visualViewport, 'height', { value, configurable: true })
      visualViewport!.dispatchEvent(new Event('resize'))
    }, height)

  await page.getByRole('button', { name: 'Editor' }).click()
  const last = page.getByLabel('Step 12')
  const button = page.getByRole('button', { name: 'Send' })
  // As after a tap: the browser has not scrolled on its own.
  await last.evaluate((field) => field.focus({ preventScroll: true }))
  await raiseKeyboard(300)

  const keyboardTop = page.viewportSize()!.height - 300
  const { y, height } = (await last.boundingBox())!
  const foot = (await button.boundingBox())!
  // From top to bottom: the field, then the foot with “Send”, then the keyboard, none covering
  // another.
  expect(y).toBeGreaterThan(0)
  expect(y + height).toBeLessThan(foot.y)
  expect(foot.y + foot.height).toBeLessThan(keyboardTop)

  await raiseKeyboard(0)
  // With the keyboard gone, the foot moves back down to where the keyboard was, perhaps not at
  // once, so its place is read repeatedly.
  await expect.poll(async () => (await button.boundingBox())!.y).toBeGreaterThan(keyboardTop)
})
