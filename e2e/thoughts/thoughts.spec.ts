import { expect, type Page } from '@playwright/test'
import { accessibilityFaults } from '../support/accessibility.ts'
import { contextOf, newMember, nextReply } from '../support/server.ts'
import { atHome, hasStoredDraft, openWithSession } from '../support/session.ts'
import { test } from '../support/test.ts'
import { takesTouches } from '../support/touches.ts'

const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name, exact: true })
const press = (page: Page, name: string | RegExp) => button(page, name).click()
const heading = (page: Page, name: string) => page.getByRole('heading', { name, exact: true })

/** A member who knows what the tool is for, at its main screen. */
async function openThoughts(page: Page) {
  const member = await newMember({ preferences: { completed_rethink_intro: 'true' } })
  await openWithSession(page, member)
  await atHome(page)
  await page.goto('/#/app/thoughts/list')
  return member
}

/** The step comes after its introduction, while the member is new to the activity. */
async function passIntroduction(page: Page, step: string) {
  await expect(heading(page, step)).toBeVisible()
  await press(page, 'OK, got it')
}

test('keeps every word of a record: help, a restart, a step back, no network and a lost reply', async ({
  page,
}) => {
  const member = await openThoughts(page)
  const field = page.getByRole('textbox')
  await press(page, 'Thinking traps.')
  await press(page, 'Start')
  await passIntroduction(page, 'Step 1: The thought')
  await field.fill('I missed the bus and')
  await press(page, 'Help')
  await expect(heading(page, 'Step 1: The thought')).toBeVisible()
  await press(page, 'Go back')
  await expect(field).toHaveValue('I missed the bus and')
  await field.fill('I missed the bus and now the day is ruined')
  await hasStoredDraft(page, 'I missed the bus and now the day is ruined')
  await page.reload()
  await expect(field).toHaveValue('I missed the bus and now the day is ruined')
  await press(page, 'Continue')
  await passIntroduction(page, 'Step 2: Thinking traps')
  await press(page, 'Go back')
  await expect(field).toHaveValue('I missed the bus and now the day is ruined')
  await expect(page).toHaveURL(/stepIndex=0/)
  // The list puts no end to it: the same kind goes on.
  await page.goto('/#/app/thoughts/list')
  await press(page, 'Thinking traps.')
  await press(page, 'Start')
  await passIntroduction(page, 'Step 1: The thought')
  await expect(field).toHaveValue('I missed the bus and now the day is ruined')
  await press(page, 'Continue')
  await passIntroduction(page, 'Step 2: Thinking traps')

  await button(page, 'day').focus()
  await page.keyboard.press('Enter')
  await page.keyboard.press('ArrowRight')
  await page.keyboard.press('ArrowRight')
  await page.keyboard.press('Enter')
  await press(page, /^Telling the future/)
  await press(page, 'Done')
  await expect(page.locator('.thoughtHighlight')).toHaveText(['day', 'is', 'ruined'])
  expect(await accessibilityFaults(page)).toEqual([])

  await press(page, 'Continue')
  await passIntroduction(page, 'Step 3: The way out')
  await page.context().setOffline(true)
  await field.fill('There is another bus in ten minutes.')
  await press(page, 'All done')
  await expect(heading(page, 'Your thinking traps')).toBeVisible()
  await expect(page.getByText('There is another bus')).toBeVisible()
  expect(await accessibilityFaults(page)).toEqual([])

  await nextReply('/audio/postTextRecording', { to: member, lost: 'reply' })
  for (const isOffline of [false, true, false]) await page.context().setOffline(isOffline)
  const recordings = {
    thought: { tags: [{ tagString: 'fortune_telling', tagTime: 7, tagSpan: 3 }] },
    pattern: { tags: [{ tagString: 'There is another bus in ten minutes.' }] },
  }
  await expect
    .poll(async () => (await contextOf(member)).thoughtContext, { timeout: 10_000 })
    .toMatchObject({ totalThoughts: 1, thoughts: [{ title: 'Thinking traps 1', recordings }] })
})

test('reframes a thought by finger, and finds it again under another name', async ({ page }) => {
  const member = await openThoughts(page)
  await press(page, 'Reframe.')
  await press(page, 'Start')
  await passIntroduction(page, 'Step 1: Your thoughts')
  await page.getByRole('textbox').fill('I always fail at <b>work</b>')
  await press(page, 'Continue')
  await passIntroduction(page, 'Step 2: Thinking traps')
  await button(page, 'always').hover()
  await takesTouches(page)
  await page.mouse.down()
  await button(page, 'fail').hover()
  await page.mouse.up()
  await press(page, 'Done')
  await press(page, 'Continue')
  await passIntroduction(page, 'Step 3: Another way to see it')
  await expect(button(page, 'Finish')).toBeDisabled()
  await press(page, /^always fail/)
  await page.getByRole('textbox').fill('  sometimes   struggle ')
  await press(page, 'Save')
  await press(page, 'Finish')
  await expect(page.getByText('sometimes struggle', { exact: true })).toBeVisible()
  await expect(page.getByText('I always fail at <b>work</b>')).toBeVisible()
  await press(page, 'OK, got it')
  await atHome(page)

  await page.goto('/#/app/thoughts/list')
  await press(page, 'Options')
  await press(page, 'Rename')
  await page.getByRole('textbox').fill('Work')
  await press(page, 'Save')
  await press(page, 'Work')
  await expect(heading(page, 'Your thought, reframed')).toBeVisible()
  await press(page, 'Go back')
  await expect
    .poll(() => contextOf(member))
    .toMatchObject({ thoughtContext: { thoughts: [{ title: 'Work' }] } })
  await press(page, 'Options')
  await press(page, 'Delete')
  // The menu may still be on its way out.
  const question = page.getByRole('alertdialog', { name: 'Delete this entry?' })
  await question.getByRole('button', { name: 'Delete' }).click()
  await expect(button(page, 'Work')).toBeHidden()
  await expect.poll(() => contextOf(member)).toMatchObject({ thoughtContext: { totalThoughts: 0 } })
})
