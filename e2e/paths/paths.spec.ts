import { expect, type Page } from '@playwright/test'
import type { PathContext } from '../../www/js/clientservices/paths/path.ts'
import { accessibilityFaults } from '../support/accessibility.ts'
import { contextOf, newMember, requestsOf, server } from '../support/server.ts'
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
  const [journey] = ((await contextOf(member)).pathContext as PathContext).paths
  const place = journey!.pathDays.findIndex(({ name }) => name === 'Untangling')
  for (const { pathDayActivities } of journey!.pathDays.slice(0, place))
    for (const { id, pathId, pathDayId } of pathDayActivities)
      await fetch(`${server}/app/paths/completeActivity`, {
        method: 'POST',
        headers: { 'Content-Type': 'application/json', Session: member.session },
        body: JSON.stringify({ pathId, pathDayId, pathDayActivityId: id }),
      })
  await keepSounds(page)
  await openWithSession(page, member)
  await atHome(page)
  await hasStoredContext(page)
  await page.goto(`/#/app/tools/paths/5/days/${journey!.pathDays[place]!.id}`)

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
