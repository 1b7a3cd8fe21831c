/*
 * Tries the form controls of the style library one by one, by touch, keys and typing: text and
 * date fields, the time picker, a switch, an editable list and option lists. A fresh library is
 * opened before each test, so no test sees what another has changed. Most checks read the
 * accessible name, description, state or focus, so they hold the controls to what assistive
 * technology is told. `swipe` serves the list, whose delete buttons can also be drawn out by a
 * finger.
 */
import { expect, test, type Page } from '@playwright/test'
import { openStyleLibrary } from '../support/styleLibrary.ts'
import { drag, takesTouches } from '../support/touches.ts'

test.beforeEach(({ page }) => openStyleLibrary(page))

test('a field says what is wrong, until it is right', async ({ page }) => {
  const field = page.getByLabel('Required, 3 to 20 letters')
  await expect(field).toHaveAccessibleDescription('')
  await field.fill('a')
  await expect(field).toHaveAccessibleDescription('Write at least 3 letters.')
  // Two spaces count as nothing written: the message is the one for an empty field, not the one
  // for too few letters.
  await field.fill('  ')
  await expect(field).toHaveAccessibleDescription('Write a few words to go on.')
  await expect(field).toHaveAttribute('aria-invalid', 'true')
  await field.fill(' abc ')
  await expect(field).toHaveAccessibleDescription('')
  // The spaces around the word are no mistake, and the field leaves them as they were typed.
  await expect(field).toHaveValue(' abc ')
})

test('a date is typed as digits and judged once the member leaves it', async ({ page }) => {
  const date = page.getByLabel('Date of birth')
  // The slashes are added while typing. February 30 is complete with the last digit, yet is judged
  // only when the field loses the focus.
  await date.pressSequentially('02301990')
  await expect(date).toHaveValue('02/30/1990')
  await expect(date).toHaveAccessibleDescription('')
  await date.blur()
  await expect(date).toHaveAccessibleDescription(/This day does not exist/)
  // Two neighbouring days mark the limit of age: the last day of 2009 is accepted, the first of
  // 2010 is too late.
  await date.fill('12/31/2009')
  await expect(date).toHaveAccessibleDescription('')
  await date.fill('01/01/2010')
  await expect(date).toHaveAccessibleDescription(/older/)
  // A date that was only begun does not stay: leaving the field empties it.
  await date.fill('01/0')
  await date.blur()
  await expect(date).toHaveValue('')
  // A slash typed after a single digit completes the part with a zero, so 2/9/ becomes 02/09/.
  await date.pressSequentially('2/9/1988')
  await expect(date).toHaveValue('02/09/1988')
  // All at once, as it is pasted.
  await date.fill('3/1/1988')
  await expect(date).toHaveValue('03/01/1988')
  // A date with the year in front is put in the order of the field: 1988-2-09 becomes 02/09/1988.
  await date.fill('1988-2-09')
  await expect(date).toHaveValue('02/09/1988')
  await date.fill('3/1/1988')
  // A digit that is typed anew.
  await date.press('Home')
  // From the start of 03/01/1988 the caret moves behind the 3, which is deleted and replaced by 4.
  // The digits after it must not move up into the gap.
  for (const key of ['ArrowRight', 'ArrowRight', 'Backspace', '4']) await date.press(key)
  await expect(date).toHaveValue('04/01/1988')
})

test('a time is picked, or moved by half a day', async ({ page }) => {
  await expect(page.getByRole('button', { name: '7:05 PM' })).toBeVisible()
  // The group is named after the time it shows. Once that is 7:05 AM, this locator finds nothing,
  // so the next steps look for the radio buttons in the whole page.
  const halves = page.getByRole('radiogroup', { name: '7:05 PM' })
  await halves.getByRole('radio', { name: 'PM' }).tap()
  await expect(page.getByRole('button', { name: '7:05 AM' })).toBeVisible()
  await page.getByRole('radio', { name: 'AM', exact: true, checked: true }).press('ArrowRight')
  await expect(page.getByRole('radio', { name: 'PM', exact: true, checked: true })).toBeFocused()
  await page.getByRole('button', { name: '7:05 PM' }).tap()
  await expect(page.getByLabel('Choose a time')).toBeVisible()
  // A step back closes the picker only; the time stays at 7:05 PM.
  await page.goBack()
  await expect(page.getByLabel('Choose a time')).toBeHidden()
  await page.getByRole('button', { name: '7:05 PM' }).tap()
  // The input takes 24 hours, the button shows 12: 00:15 becomes 12:15 AM.
  await page.getByLabel('Choose a time').fill('00:15')
  await page.keyboard.press('Enter')
  await expect(page.getByRole('button', { name: '12:15 AM' })).toBeVisible()
})

test('dates are typed, and times shown, as the member’s language has them', async ({ page }) => {
  await openStyleLibrary(page, { preferences: { preferred_locale: 'fr' } })
  const date = page.getByPlaceholder('jj/mm/aaaa')
  await date.pressSequentially('31122009')
  await date.blur()
  // The day comes first here. Read with the month first, the same digits would name a month 31.
  await expect(date).toHaveValue('31/12/2009')
  await expect(date).toHaveAccessibleDescription('')
  await expect(page.getByRole('button', { name: '19:05' })).toBeVisible()
  // With a clock of 24 hours there are no halves of the day to choose from.
  await expect(page.getByRole('radio', { name: 'PM', exact: true })).toHaveCount(0)
})

test('a switch turns by touch and key, unless it is disabled', async ({ page }) => {
  const reminder = page.getByRole('switch', { name: 'Remind me 30 minutes before' })
  await reminder.tap()
  await expect(reminder).not.toBeChecked()
  await reminder.press('Space')
  await expect(reminder).toBeChecked()
  const disabled = page.getByRole('switch', { name: 'Turned on for you' })
  await takesTouches(page)
  // Without `force`, Playwright would wait for the switch to become enabled and never tap.
  await disabled.tap({ force: true })
  await expect(disabled).toBeChecked()
})

test('items of a list are deleted one after the other without losing the focus', async ({ page }) => {
  const list = page.getByRole('list', { name: 'List to edit' })
  const report = page.getByRole('status').filter({ hasText: /Edit|Deleted/ })
  const trash = list.getByRole('button', { name: 'Delete', exact: true })
  const minus = (text: string) => list.getByRole('button', { name: `${text} Tap to show the delete button` })

  await minus('Walk around the block').tap()
  await expect(trash).toBeFocused()
  // A tap anywhere else takes the delete button away again and deletes nothing.
  await page.getByText('Several answers').tap()
  await expect(trash).toHaveCount(0)

  // To the left draws the delete button out, to the right puts it back.
  await swipe(page, 'Run for ten minutes', -120)
  await expect(trash).toHaveCount(1)
  await swipe(page, 'Run for ten minutes', 120)
  await expect(trash).toHaveCount(0)

  await minus('Walk around the block').press('Enter')
  await trash.press('Enter')
  await expect(report).toHaveText('Deleted 1')
  // The focused button vanished with its item, so the focus must move on to the next item and not
  // get lost.
  await expect(minus('Call a friend')).toBeFocused()
  await list.getByRole('button', { name: 'Call a friend', exact: true }).tap()
  await expect(report).toHaveText('Edit 2')

  for (const text of ['Call a friend', 'Run for ten minutes']) {
    await minus(text).tap()
    await trash.tap()
  }
  await expect(list.getByRole('listitem')).toHaveText(['Done: buy running shoes'])
  // No item is left that offers deletion, and the focus goes to the button after the list.
  await expect(page.getByRole('button', { name: 'Finish the list' })).toBeFocused()
})

test('options are chosen by touch and key; none of these unchooses the others', async ({ page }) => {
  const one = page.getByRole('listbox', { name: 'One answer' })
  await one.getByRole('option', { name: 'Several days' }).press('ArrowUp')
  // The arrow has moved the focus from “Several days” to the option above; the space bar chooses
  // it.
  await page.keyboard.press('Space')
  await expect(one.getByRole('option', { selected: true })).toHaveText('Not at all')

  const many = page.getByRole('listbox', { name: 'Several answers' })
  const chosen = many.getByRole('option', { selected: true })
  await many.getByRole('option', { name: 'A warm bath' }).tap()
  // Breathing and Music were chosen from the start, so a tap adds to them. “None of these” then
  // stands alone, until another option takes its place.
  await expect(chosen).toHaveText(['Breathing', 'Music', 'A warm bath'])
  await many.getByRole('option', { name: 'None of these' }).tap()
  await expect(chosen).toHaveText(['None of these'])
  await many.getByRole('option', { name: 'Music' }).tap()
  await expect(chosen).toHaveText(['Music'])
})

async function swipe(page: Page, text: string, distance: number) {
  // The box is measured from the edge of the visible area, so the text has to be in sight before a
  // finger can be put on its middle.
  await page.getByText(text, { exact: true }).scrollIntoViewIfNeeded()
  const { x, y, width, height } = (await page.getByText(text, { exact: true }).boundingBox())!
  await drag(page, [x + width / 2, y + height / 2], [distance, 0])
}
