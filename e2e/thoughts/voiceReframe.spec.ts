import { expect, type Page } from '@playwright/test'
import { accessibilityFaults } from '../support/accessibility.ts'
import { contextOf, newMember } from '../support/server.ts'
import { atHome, openWithSession } from '../support/session.ts'
import { test } from '../support/test.ts'
import { takesTouches } from '../support/touches.ts'

const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name, exact: true })
const press = (page: Page, name: string | RegExp) => button(page, name).click()
const heading = (page: Page, name: string) => page.getByRole('heading', { name, exact: true })

/** Answers how long it was: a busy machine is late to pause. */
async function speak(page: Page, until: RegExp) {
  await press(page, 'Record')
  await expect(page.getByRole('timer')).toHaveText(until)
  await press(page, 'Pause the recording')
  return (await page.getByRole('timer').textContent())!
}

/** Opens the thought in the list, and plays both of its parts. */
async function hearAll(page: Page) {
  await page.goto('/#/app/thoughts/list')
  await press(page, 'Reframe 1')
  await expect(page.getByText('Mind reading')).toBeVisible()
  for (const part of ['Your thought', 'Your answer']) {
    await press(page, `Play: ${part}`)
    await expect(page.getByRole('slider', { name: part })).not.toHaveValue('0')
  }
}

test('a spoken thought is heard again, its traps are marked, and it is answered by voice', async ({
  page,
}) => {
  const member = await newMember({ preferences: { completed_rethink_intro: 'true' } })
  await openWithSession(page, member)
  await atHome(page)
  await page.goto('/#/app/thoughts/list')
  await press(page, 'Reframe.')
  await page.getByText('Speak', { exact: true }).click()
  await press(page, 'Start')

  await expect(heading(page, 'Say it out loud')).toBeVisible()
  await press(page, 'OK, got it')
  const spoken = await speak(page, /^00:0[3-9]/)
  await press(page, 'Help')
  await press(page, 'Go back')
  await expect(page.getByRole('timer')).toHaveText(spoken)
  await press(page, 'Continue')
  await expect(heading(page, 'Now listen')).toBeVisible()
  await press(page, 'OK, got it')

  // By keys to a place, and a mark there.
  const position = page.getByRole('slider', { name: 'Position in the recording' })
  await position.focus()
  await page.keyboard.press('PageUp')
  await page.keyboard.press('PageUp')
  await press(page, 'Mark a trap')
  await press(page, /^Mind reading/)
  await press(page, 'Done')
  const mark = button(page, /Mind reading$/)
  await expect(mark).toBeVisible()
  expect(await accessibilityFaults(page)).toEqual([])
  await press(page, 'Help')
  await expect(heading(page, 'Now listen')).toBeVisible()
  await press(page, 'Go back')
  await expect(mark).toBeVisible()
  await expect(position).not.toHaveValue('0')
  // A finger on the same place opens the mark.
  const { x, y, width } = (await position.boundingBox())!
  await takesTouches(page)
  await page.mouse.click(x + width * 0.2, y + 20)
  await expect(button(page, /^Mind reading/)).toHaveAttribute('aria-pressed', 'true')
  await press(page, /^Labels/)
  await press(page, 'Done')

  await press(page, 'Play')
  await press(page, 'Continue')
  await expect(heading(page, 'Answer the thought')).toBeVisible()
  await press(page, 'OK, got it')
  const answered = await speak(page, /^00:0[2-9]/)
  await press(page, 'Finish')
  await expect(page).toHaveURL(/tools$/)
  await expect(page.locator('.toast')).toContainText('It’s in Thoughts now.')

  await hearAll(page)
  const thought = { tags: [{ tagString: 'mind_reading,judging', tagTypeString: 'negative' }] }
  await expect
    .poll(async () => (await contextOf(member)).thoughtContext)
    .toMatchObject({
      thoughts: [
        { title: 'Reframe 1', recordings: { thought, analysis: { duration: Number(answered.slice(3)) } } },
      ],
    })
  await page.reload()
  await hearAll(page)
})
