import { expect, type Page } from '@playwright/test'
import type { PathContext } from '../../www/js/clientservices/paths/path.ts'
import { accessibilityFaults } from '../support/accessibility.ts'
import { contextOf, newMember, nextReply, postAs, requestsOf } from '../support/server.ts'
import { hasStoredDraft, openWithSession } from '../support/session.ts'
import { test } from '../support/test.ts'

const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name, exact: true })
const press = (page: Page, name: string | RegExp) => button(page, name).click()
const heading = (page: Page, name: string | RegExp) => page.getByRole('heading', { name, exact: true })

test('a goal is set early in a journey and read again at its end, between an introduction and a lesson on cards', async ({
  page,
  phone,
}) => {
  test.slow()
  const member = await newMember({ name: 'Robin <3' })
  const context = async () => (await contextOf(member)).pathContext as PathContext
  const progress = async () =>
    (await context()).pathProgress!.map(({ pathDayActivityId }) => pathDayActivityId)
  const complete = async (pathDayId: number) => {
    const day = (await context()).paths[0]!.pathDays.find(({ id }) => id === pathDayId)!
    for (const { id } of day.pathDayActivities)
      await postAs(member, '/paths/completeActivity', { pathId: 5, pathDayId, pathDayActivityId: id })
  }
  await complete(501)
  // A lesson takes a few seconds.
  await page.addInitScript(() => {
    const { play } = HTMLMediaElement.prototype
    HTMLMediaElement.prototype.play = function () {
      this.playbackRate = 16
      return play.call(this)
    }
  })
  await openWithSession(page, member)
  await page.getByRole('tab', { name: 'Explore' }).click()
  await press(page, 'Tools')
  await press(page, 'Guided journeys')
  await press(page, 'Calm for a busy mind')

  await expect(heading(page, 'Welcome, Robin <3')).toBeFocused()
  expect(await accessibilityFaults(page)).toEqual([])
  await phone.pressBack()
  for (const name of ['How does it work?', 'Continue', 'Sounds good', 'Begin']) await press(page, name)
  await press(page, 'What you want back')

  // Hears the lesson: back asks, and goes on playing.
  await press(page, 'Start A minute for your shoulders')
  await expect(heading(page, 'A minute for your shoulders')).toBeVisible()
  expect(await accessibilityFaults(page)).toEqual([])
  await phone.setOnline(false)
  await press(page, 'Start')
  await press(page, 'OK, got it')
  await phone.setOnline(true)
  await press(page, 'Start')
  await expect(button(page, 'Pause')).toBeVisible()
  await phone.pressBack()
  await expect(page.getByText('Stop listening?')).toBeVisible()
  await press(page, 'Keep listening')
  // It ends behind the locked screen, and counts once the member is back.
  await phone.leaveApp()
  await expect.poll(() => phone.card.state).toBe('paused')
  expect(await progress()).not.toContain(50201)
  await phone.returnToApp()
  await expect.poll(progress, { timeout: 30_000 }).toContain(50201)

  // Writes the goal: the text goes with the member from card to card, and outlives a failure.
  await press(page, 'Start Your goal for this journey')
  await press(page, 'Start')
  const goal = page.getByRole('textbox', { name: 'Your goal' })
  await expect(button(page, 'Continue')).toBeDisabled()
  await goal.fill('  Walks after dark  ')
  await press(page, 'Continue')
  await expect(goal).toHaveValue('Walks after dark')
  await phone.pressBack()
  await expect(heading(page, 'In your own words')).toBeVisible()
  // The phone ends the app in the middle.
  await hasStoredDraft(page, '"Walks after dark"')
  await page.reload()
  await press(page, 'Start Your goal for this journey')
  await press(page, 'Start')
  await expect(goal).toHaveValue('Walks after dark')
  await press(page, 'Continue')
  // What was made better on the later card stays, after a look at the first one too.
  await goal.fill('Long walks after dark')
  await phone.pressBack()
  await expect(goal).toHaveValue('Walks after dark')
  await press(page, 'Continue')
  await expect(goal).toHaveValue('Long walks after dark')
  await goal.fill('x'.repeat(513))
  await expect(page.getByText('Please use at most 512 characters.')).toBeVisible()
  await expect(button(page, 'Save my goal')).toBeDisabled()
  expect(await accessibilityFaults(page)).toEqual([])
  await goal.fill('Walks after dark,\nevery Friday <or so>')
  await nextReply('/journey/anxiety/smartGoal', { to: member, status: 500, delay: 1000 })
  await press(page, 'Save my goal')
  // What is typed now would not be saved.
  await expect(goal).not.toBeEditable()
  await expect(page.locator('.toast')).toBeVisible()
  await press(page, 'Save my goal')
  await press(page, 'OK, got it')
  await expect.poll(progress).toContain(50202)

  await press(page, 'Start Leave it in sight')
  await press(page, 'Done')
  await press(page, 'It helped')
  await expect.poll(progress).toContain(50203)
  await expect.poll(() => requestsOf(member, '/paths/feedback')).toHaveLength(1)
  await phone.hasNotedAsSent('offlinePathsFeedback')
  for (const day of [503, 504, 505, 506]) await complete(day)

  // Reads it again.
  await page.goto('/#/app/tools/paths/5/days/507')
  await page.reload()
  await press(page, 'Start What stays')
  await press(page, 'Read the text')
  await expect(page.getByText('Thank you for walking this way.')).toBeVisible()
  expect(await accessibilityFaults(page)).toEqual([])
  await press(page, 'Finish the lesson')
  await press(page, 'Continue')
  await press(page, 'Start Read your goal again')
  await expect(page.getByText('every Friday <or so>')).toBeVisible()
  await press(page, 'Continue')
  await page.getByRole('textbox', { name: 'Your thoughts' }).fill('Two walks.\nThe river was loud.')
  await press(page, 'Save')
  // The celebration may be closed in any way.
  await expect(button(page, 'OK, got it')).toBeVisible()
  await phone.pressBack()
  await expect(button(page, 'Start How are you, after these days?')).toBeVisible()
  await expect.poll(progress).toContain(50702)
  const thoughts = [
    { title: 'Journal 1', recordings: { journal: { notes: 'Two walks. The river was loud.' } } },
  ]
  await expect.poll(() => contextOf(member)).toMatchObject({ thoughtContext: { thoughts } })
  await expect.poll(() => requestsOf(member, '/paths/feedback')).toHaveLength(1)
})
