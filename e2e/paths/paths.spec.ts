import { expect, type Page } from '@playwright/test'
import type { PathContext } from '../../www/js/clientservices/paths/path.ts'
import type { MadeMember } from '../../server/testing/newMember.ts'
import { accessibilityFaults } from '../support/accessibility.ts'
import { contextOf, newMember, nextReply, postAs, requestsOf } from '../support/server.ts'
import { atHome, hasStoredContext, openWithSession } from '../support/session.ts'
import { test } from '../support/test.ts'

const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name, exact: true })
const press = (page: Page, name: string | RegExp) => button(page, name).click()
const heading = (page: Page, name: string) => page.getByRole('heading', { name, exact: true })
const introduced = { preferences: { completed_journey_intro_5: 'true', completed_rethink_intro: 'true' } }

/** Sounds are no part of the page: they are kept where the journey finds them. */
async function keepSounds(page: Page) {
  await page.addInitScript(() => {
    const sounds: HTMLAudioElement[] = []
    class KeptSound extends window.Audio {
      constructor(source?: string) {
        super(source)
        sounds.push(this)
      }
    }
    Object.assign(window, { sounds, Audio: KeptSound })
  })
}
const playing = (page: Page) =>
  page.evaluate(
    () =>
      (window as unknown as { sounds: HTMLAudioElement[] }).sounds.filter((sound) => !sound.paused).length,
  )
const skipToEnd = (page: Page) =>
  page.evaluate(() => {
    const { sounds } = window as unknown as { sounds: HTMLAudioElement[] }
    for (const sound of sounds) if (!sound.paused) sound.currentTime = sound.duration - 0.2
  })

/** All before the step is done, and its day open. */
async function openAt(page: Page, member: MadeMember, name: string) {
  const [journey] = ((await contextOf(member)).pathContext as PathContext).paths
  const steps = journey!.pathDays.flatMap(({ pathDayActivities }) => pathDayActivities)
  const place = steps.findIndex((step) => step.name === name)
  for (const { id, pathId, pathDayId } of steps.slice(0, place))
    await postAs(member, '/paths/completeActivity', { pathId, pathDayId, pathDayActivityId: id })
  await openWithSession(page, member)
  await atHome(page)
  await hasStoredContext(page)
  await page.goto(`/#/app/tools/paths/5/days/${steps[place]!.pathDayId}`)
}

test('a day is followed to its end: by keys, with a lesson under a locked screen, offline in the middle', async ({
  page,
  phone,
}) => {
  test.slow()
  const member = await newMember(introduced)
  const progress = async () => ((await contextOf(member)).pathContext as PathContext).pathProgress
  await keepSounds(page)
  await openWithSession(page, member)
  await page.getByRole('tab', { name: 'Explore' }).click()
  await press(page, 'Tools')
  await press(page, 'Guided journeys')
  await expect(heading(page, 'Guided journeys')).toBeVisible()
  expect(await accessibilityFaults(page)).toEqual([])
  await press(page, 'Calm for a busy mind')

  await expect(button(page, 'Untangling')).toBeVisible()
  expect(await accessibilityFaults(page)).toEqual([])
  await button(page, 'Untangling').focus()
  await page.keyboard.press('Enter')
  await expect(page.locator('.toast', { hasText: 'This day opens once' })).toBeVisible()
  await button(page, 'A first pause').focus()
  await page.keyboard.press('Enter')

  const day = heading(page, 'A first pause')
  await expect(day).toBeVisible()
  await expect(page.locator('.toast')).toBeHidden()
  expect(await accessibilityFaults(page)).toEqual([])
  await button(page, 'Not open yet: The smoke alarm').focus()
  await page.keyboard.press('Enter')
  await expect(page.locator('.toast')).toHaveText('Finish the steps before it first.')
  await button(page, 'Start Your mind means well').focus()
  await page.keyboard.press('Enter')
  await expect(day).toBeHidden()
  while (!(await day.isVisible())) {
    await button(page, /^(Start|Continue|Yes)$/).focus()
    await page.keyboard.press('Enter')
    await page.waitForTimeout(300)
  }

  await press(page, 'Start The smoke alarm')
  await expect(page.getByRole('timer')).toHaveText(/^0:0\d \/ 0:\d\d$/)
  await expect.poll(() => phone.card.content.title).toBe('A first pause')
  await phone.leaveApp()
  await skipToEnd(page)
  await expect.poll(() => playing(page)).toBe(0)
  expect(await progress()).toHaveLength(1)
  await phone.returnToApp()
  await expect(page.getByText('2 of 3 complete')).toBeVisible()
  await expect.poll(progress).toHaveLength(2)

  const rateMood = async () => {
    await press(page, 'Start How are you right now?')
    await page.getByRole('slider').focus()
    await page.keyboard.press('ArrowRight')
    await press(page, 'Done')
  }
  await phone.setOnline(false)
  await rateMood()
  await press(page, 'OK, got it')
  await expect(page.getByText('2 of 3 complete')).toBeVisible()
  await phone.setOnline(true)
  await rateMood()
  await press(page, 'It helped')
  await expect(page.getByText('3 of 3 complete')).toBeVisible()
  await expect.poll(progress).toHaveLength(3)
  await expect.poll(() => requestsOf(member, '/paths/feedback')).toHaveLength(1)
  await press(page, 'Done')
  await expect(page.getByText(/^1 of \d complete$/)).toBeVisible()
  await expect(button(page, 'A first pause')).toHaveAccessibleDescription(/^complete/)
  await expect(button(page, 'What you want back')).not.toHaveAccessibleDescription(/^complete/)
})

test('asks before a lesson stops, and leads back to the day from the tool of its next step', async ({
  page,
}) => {
  const member = await newMember(introduced)
  await keepSounds(page)
  await openAt(page, member, 'The radio in the kitchen')

  await press(page, 'Start The radio in the kitchen')
  await expect.poll(() => playing(page)).toBe(1)
  await press(page, 'Go back')
  await press(page, 'Keep listening')
  await expect.poll(() => playing(page)).toBe(1)
  await press(page, 'Read the text: The radio in the kitchen')
  await press(page, 'Read')
  await press(page, 'Finish the lesson')
  await expect.poll(() => playing(page)).toBe(0)

  await press(page, 'Start Turn one thought around')
  await page.getByRole('dialog').getByRole('button', { name: 'Go back' }).click()
  await press(page, 'Start Turn one thought around')
  await press(page, 'Start')
  await expect(heading(page, 'Thoughts')).toBeVisible()
  await page.goBack()
  await expect(button(page, 'Start Turn one thought around')).toBeVisible()
})

test('why a goal matters is asked once, and five small steps make a plan', async ({ page }) => {
  const { preferences } = introduced
  const member = await newMember({ preferences: { ...preferences, completed_goals_intro: 'true' } })
  await openAt(page, member, 'Say why your goal matters')
  const ask = button(page, 'Start Say why your goal matters')
  await ask.click()
  expect(await accessibilityFaults(page)).toEqual([])
  await page.getByRole('textbox').fill('I miss my friends')
  await nextReply('/paths/completeActivity', { to: member, status: 500 })
  await press(page, 'Done')
  await expect(page.getByText('Your words are on your hope board now.')).toBeVisible()
  await press(page, 'OK, got it')
  await press(page, 'Go back')
  // The server has the words, but not the step.
  await ask.click()
  await press(page, 'Go back')
  await press(page, 'Start Plan five small steps')

  await press(page, 'Add a goal')
  await press(page, 'Worry less')
  for (const title of ['Find the number', 'Write three words', 'Call', 'Meet for tea', 'Go for a swim']) {
    await press(page, 'Add a step')
    await page.getByLabel('Your step').fill(title)
    await page.getByRole('slider').press('ArrowUp')
    await button(page, 'Done').last().click()
  }
  await press(page, 'Save')
  await press(page, 'OK, got it')
  await press(page, 'Go back')
  await expect(page.getByText('4 of 5 complete')).toBeVisible()
  const { pathProgress } = (await contextOf(member)).pathContext as PathContext
  expect(await requestsOf(member, '/paths/completeActivity')).toHaveLength(pathProgress!.length + 1)
})
