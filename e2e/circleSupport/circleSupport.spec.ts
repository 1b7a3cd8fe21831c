/*
 * Works through the circle of support, where a member names people and says how they help. The
 * page is used as a member would, and circleOf then reads the circle back from the server as short
 * strings. The first test adds, changes and removes people, with the app ended midway; the second
 * comes in from a day of a journey; the third has the server refuse changes and checks that
 * nothing written is lost. Server results are polled, as the page may move on before a change has
 * arrived.
 */
import { expect, type Page } from '@playwright/test'
import type { MadeMember } from '../../server/testing/newMember.ts'
import type { CircleOfSupportContext } from '../../www/js/clientservices/circleSupport/supporter.ts'
import type { PathContext } from '../../www/js/clientservices/paths/path.ts'
import { accessibilityFaults } from '../support/accessibility.ts'
import { contextOf, newMember, nextReply, server } from '../support/server.ts'
import { atHome, hasStoredContext, hasStoredDraft, openWithSession } from '../support/session.ts'
import { test } from '../support/test.ts'

/**
 * exact matters here: "Start" would otherwise also match "Start Name who holds the ladder", and
 * "Edit Jo" would match "Edit Joanna".
 */
const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name, exact: true })
const option = (page: Page, name: string) => page.getByRole('option', { name })

async function openTool(page: Page) {
  await page.getByRole('tab', { name: 'Explore' }).click()
  await button(page, 'Tools').click()
  await button(page, 'Circle of support').click()
}

const supportersOf = async (member: MadeMember) =>
  ((await contextOf(member)).circleOfSupportContext as CircleOfSupportContext).supporters

/**
 * Puts each person into one string, the name and then the role ids: Jo with the roles 2 and 5
 * becomes "Jo: 2,5". People and roles keep the server's order, and the expectations rely on it.
 */
const circleOf = async (member: MadeMember) =>
  (await supportersOf(member)).map(
    ({ name, supporterRoles }) => `${name}: ${supporterRoles.map(({ id }) => id).join()}`,
  )

test('the people around a member are named once, and stand in one place with how they help', async ({
  page: firstPage,
  phone,
}) => {
  // Triples the time limit, as this test goes through the whole tool and starts the app twice.
  test.slow()
  let page = firstPage
  const member = await newMember()
  await openWithSession(page, member)
  await openTool(page)
  await button(page, 'Start').click()
  await expect(button(page, 'Next')).toBeDisabled()
  await page.getByLabel('Name').fill(' Ana ')
  await button(page, 'Add another').click()
  // Pressed twice for just one more name: a field left empty must not become a person, and the
  // circle indeed holds two in the end.
  await button(page, 'Add another').click()
  // Typed with the keyboard and not filled in, so the new field must have taken the focus by
  // itself. The markup in the name has to show up as plain text later on.
  await page.keyboard.type('<b>Jo</b>')
  expect(await accessibilityFaults(page)).toEqual([])
  await button(page, 'Next').click()
  await option(page, 'Listens to me').click()

  // The phone ends the app in the middle: nobody has to be named again.
  await hasStoredDraft(page, 'Listens to me')
  // The restarted app has a page of its own. The helpers work on the page they are given, so
  // everything from here on needs the new one.
  page = await phone.startApp()
  await openTool(page)
  await button(page, 'Start').click()
  await expect(page.getByLabel('Name').first()).toHaveValue('Ana')
  await button(page, 'Next').click()
  await expect(option(page, 'Listens to me')).toHaveAttribute('aria-selected', 'true')
  expect(await accessibilityFaults(page)).toEqual([])
  await button(page, 'Save').click()
  await expect(page.getByRole('heading', { name: '<b>Jo</b>' })).toBeVisible()
  await option(page, 'Gets me out of the house').click()
  await button(page, 'Save').click()
  await expect(page.getByText('<b>Jo</b>: a walk this week')).toBeVisible()
  await button(page, 'OK, thanks').click()
  await expect(button(page, 'Circle of support')).toBeVisible()
  await expect.poll(() => circleOf(member)).toEqual(['Ana: 1', '<b>Jo</b>: 5'])

  await button(page, 'Circle of support').click()
  expect(await accessibilityFaults(page)).toEqual([])
  await button(page, 'Edit <b>Jo</b>').click()
  await button(page, 'More options').click()
  await button(page, 'Change the name').click()
  // There is nothing to save while the name is still the old one.
  await expect(button(page, 'Save')).toBeDisabled()
  await page.getByLabel('Name').fill('Jo')
  await button(page, 'Save').click()
  // Adds to the role chosen before and does not replace it: 5 becomes 2,5.
  await option(page, 'Makes me laugh').click()
  await button(page, 'Save').click()
  await expect(button(page, 'Edit Jo')).toBeVisible()
  await button(page, 'Edit Ana').click()
  await button(page, 'More options').click()
  await button(page, 'Remove from the circle').click()
  await button(page, 'Remove').click()
  await expect(button(page, 'Edit Ana')).toBeHidden()
  await expect.poll(() => circleOf(member)).toEqual(['Jo: 2,5'])

  await button(page, 'Add someone').click()
  await page.getByLabel('Name').fill('Mum')
  // Enter in the name field leads on to the roles, as Next does.
  await page.getByLabel('Name').press('Enter')
  await option(page, 'Listens to me').click()
  await button(page, 'Save').click()
  await expect(button(page, 'Edit Mum')).toBeVisible()
})

test('a day of a journey leads into the wizard, and counts it', async ({ page }) => {
  const member = await newMember({
    preferences: { completed_journey_intro_5: 'true', completed_rethink_intro: 'true' },
  })
  const journeys = async () => (await contextOf(member)).pathContext as PathContext
  const days = (await journeys()).paths[0]!.pathDays
  const place = days.findIndex(({ name }) => name === 'One rung at a time')
  // Takes in the wizard's day and all days before it: were it the third, place would be 2 and
  // slice(0, 3) would give three days. The activities end up in one list in the order of the
  // journey.
  const activities = days.slice(0, place + 1).flatMap((day) => day.pathDayActivities)
  const wizard = activities.find(({ name }) => name === 'Name who holds the ladder')!
  // Completes whatever comes before the wizard, one request after the other, straight on the
  // server. This happens before the app is opened, so the app finds the progress already there.
  for (const { id, pathId, pathDayId } of activities.slice(0, activities.indexOf(wizard)))
    await fetch(`${server}/app/paths/completeActivity`, {
      method: 'POST',
      headers: { 'Content-Type': 'application/json', Session: member.session },
      body: JSON.stringify({ pathId, pathDayId, pathDayActivityId: id }),
    })
  await openWithSession(page, member)
  await atHome(page)
  await hasStoredContext(page)
  await page.goto(`/#/app/tools/paths/5/days/${days[place]!.id}`)
  await button(page, 'Start Name who holds the ladder').click()
  await button(page, 'Start').click()
  await page.getByRole('textbox', { name: 'Name' }).fill('Ana')
  await button(page, 'Next').click()
  await option(page, 'Listens to me').click()
  await button(page, 'Save').click()
  // It was the last of its day.
  await button(page, 'It helped').click()
  await button(page, 'OK, thanks').click()
  await expect(page.getByRole('heading', { name: 'One rung at a time' })).toBeVisible()
  // Saving the people is not enough: the activity itself has to turn up in the progress the server
  // keeps for the journey.
  await expect
    .poll(async () => (await journeys()).pathProgress!.map(({ pathDayActivityId }) => pathDayActivityId))
    .toContain(wizard.id)
})

test('nobody is lost, or added twice, when the server does not take a change', async ({ page }) => {
  const member = await newMember()
  await openWithSession(page, member)
  await openTool(page)
  await button(page, 'Start').click()
  await page.getByLabel('Name').fill('Ana')
  await button(page, 'Add another').click()
  await page.getByLabel('Name').last().fill('Jo')
  await button(page, 'Next').click()
  await option(page, 'Listens to me').click()
  await button(page, 'Save').click()
  await expect(page.getByRole('heading', { name: 'Jo' })).toBeVisible()
  await option(page, 'Listens to me').click()
  const address = '/account/circleSupport/supporters'
  // The two replies are used up in turn. The first comes 300 milliseconds late but adds Ana, the
  // second is an error, so Jo is not added.
  await nextReply(address, { to: member, delay: 300 })
  await nextReply(address, { to: member, status: 500 })
  await button(page, 'Save').click()
  await expect(page.getByText('Not everyone could be added.')).toBeVisible()
  await button(page, 'OK, got it').click()
  await expect.poll(() => circleOf(member)).toEqual(['Ana: 1'])
  // Whoever leaves now finds the other one where people are added.
  await page.goto('/empty')
  await page.goto('/#/app/circlesupport/supporters')
  await button(page, 'Add someone').click()
  await expect(page.getByLabel('Name')).toHaveValue('Jo')
  // No role is chosen again here. That Jo ends up with role 1 shows that the choice was kept along
  // with the name, and Ana must not be added a second time.
  await button(page, 'Next').click()
  await button(page, 'Save').click()
  await expect.poll(() => circleOf(member)).toEqual(['Ana: 1', 'Jo: 1'])

  // What the server does not take stays where it was written.
  await button(page, 'Edit Jo').click()
  await button(page, 'More options').click()
  await button(page, 'Change the name').click()
  await page.getByLabel('Name').fill('Joanna')
  // Jo is the second in the circle. Her id makes up the address of a change to her, so the
  // prepared errors meet that and not the adding of people.
  const jo = (await supportersOf(member))[1]!
  await nextReply(`${address}/${jo.id}`, { to: member, status: 500 })
  await button(page, 'Save').click()
  await button(page, 'OK, got it').click()
  await expect(page.getByLabel('Name')).toHaveValue('Joanna')
  await button(page, 'Save').click()
  await expect(page.getByRole('heading', { name: 'Joanna' })).toBeVisible()
  await option(page, 'Makes me laugh').click()
  // The same again for the roles: after the error the new choice is still selected, and saving
  // once more is enough to get from 1 to 1,2.
  await nextReply(`${address}/${jo.id}`, { to: member, status: 500 })
  await button(page, 'Save').click()
  await button(page, 'OK, got it').click()
  await expect(option(page, 'Makes me laugh')).toHaveAttribute('aria-selected', 'true')
  await button(page, 'Save').click()
  await expect(button(page, 'Edit Joanna')).toBeVisible()
  await expect.poll(() => circleOf(member)).toEqual(['Ana: 1', 'Joanna: 1,2'])
})
