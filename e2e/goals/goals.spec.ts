/*
 * Takes one goal through its whole life: written with steps, refused once by the server, worked on
 * offline, then compared with what the server holds. The helpers work the editor and the rating by
 * keyboard, and the number of key presses sets each difficulty. Those presses add up across the
 * test, so the values expected at the end depend on every earlier step. Reloading last shows that
 * the page gives the same picture as the server.
 */
import { expect, test, type Page } from '@playwright/test'
import { allSteps, type GoalContext } from '../../www/js/clientservices/goals/goal.ts'
import { accessibilityFaults } from '../support/accessibility.ts'
import { contextOf, newMember, nextReply } from '../support/server.ts'
import { openWithSession } from '../support/session.ts'

const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name, exact: true })
const editor = (page: Page) => page.getByRole('dialog')

/** Writes a step, or changes the one that the editor holds, by keyboard alone. */
async function write(page: Page, title: string, harder: number) {
  await editor(page).getByLabel('Your step').fill(title)
  // Each press moves the slider up from where it stands, so the number is an addition and not a
  // target. A new step starts at 0, an edited one at its old value.
  for (let press = 0; press < harder; press++) await editor(page).getByRole('slider').press('ArrowUp')
  // While steps are being edited, the page behind has a Done button too. The editor's own comes
  // last in the document.
  await button(page, 'Done').last().press('Enter')
  await expect(editor(page)).toBeHidden()
}

async function addStep(page: Page, title: string, harder: number) {
  await button(page, 'Add a step').press('Enter')
  await write(page, title, harder)
}

/** Rates the step that is offered next. */
async function rateNext(page: Page, harder: number) {
  await button(page, /^Next step/).press('Enter')
  for (let press = 0; press < harder; press++) await button(page, 'Harder').press('Enter')
  await button(page, 'Done').press('Enter')
  await expect(page.getByText('You did it!')).toBeVisible()
  // The praise has to be gone before the next action, so that a later rating can't take the old
  // message for its own.
  await expect(page.getByText('You did it!')).toBeHidden()
}

test('a goal becomes small steps, which are planned, rated, changed and deleted, also offline', async ({
  page,
  context,
}) => {
  test.slow()
  const member = await newMember()
  await openWithSession(page, member)
  await page.getByRole('tab', { name: 'Explore' }).click()
  await button(page, 'Tools').click()
  await button(page, 'Goals').click()
  await button(page, 'OK, got it').click()
  await button(page, 'Add a goal').click()
  await button(page, 'Worry less').click()
  await addStep(page, 'Count five sounds', 2)
  await addStep(page, 'Leave the phone at home', 7)
  expect(await accessibilityFaults(page)).toEqual([])
  // The server refuses it at first: it is tried again with its steps.
  await nextReply('/goals/account/addGoal', { to: member, status: 400 })
  await button(page, 'Save').click()
  await expect(page.locator('.toast')).toHaveText('This couldn’t be saved: Worry less')
  // Nothing is typed again after the refusal, so goal and steps must still be there for the second
  // attempt.
  await button(page, 'Save').click()
  await button(page, 'OK, got it').click()

  const tile = button(page, 'Worry less')
  await expect(page.getByText('Next: Count five sounds')).toBeVisible()
  expect(await accessibilityFaults(page)).toEqual([])
  await tile.click()
  await context.setOffline(true)
  // The step was thought to be a 2 and is rated 4. Both numbers are kept, the guess and the
  // experience.
  await rateNext(page, 4)
  await addStep(page, 'Take the bus', 3)
  await button(page, 'Edit the steps').click()
  await button(page, 'Leave the phone at home Tap to edit').click()
  // Raises the step from 7 to 8. The call of write below clears nothing of that and adds one more,
  // which makes the 9 expected at the end.
  await editor(page).getByRole('slider').press('ArrowUp')
  await editor(page).getByLabel('Your step').fill('')
  await write(page, 'Leave the phone in the drawer', 1)
  await button(page, /^Take the bus Tap to show/).click()
  await button(page, 'Delete').click()
  await expect(page.getByText('You can delete steps once')).toBeVisible()
  await button(page, 'OK, got it').click()
  expect(await accessibilityFaults(page)).toEqual([])

  await context.setOffline(false)
  // Deleting needs the network, so the app has to know that it is back before the second try.
  await expect(page.getByText('You’re offline', { exact: true })).toBeHidden()
  await button(page, /^Take the bus Tap to show/).click()
  await button(page, 'Delete').click()
  await expect(button(page, /^Take the bus/)).toBeHidden()
  await button(page, 'Done').click()
  await button(page, 'Count five sounds').click()
  // Agreeing to do a finished step again adds a new one with the same title. The old one keeps its
  // rating, hence two buttons.
  await button(page, 'Yes').click()
  await expect(button(page, 'Count five sounds')).toHaveCount(2)

  // Reads from the server, not from the page, and keeps only the fields that the test has set.
  const kept = async () => {
    const { accountGoals, accountSubGoals } = (await contextOf(member)).goalContext as GoalContext
    const steps = allSteps(accountSubGoals).map(({ title, difficulty, actualDifficulty }) => [
      title,
      difficulty,
      actualDifficulty,
    ])
    return { goals: accountGoals.map(({ title, active }) => [title, active]), steps }
  }
  // Asked repeatedly, because changes made offline arrive some time after the network does. The
  // bus is missing since it was deleted, and the repeated step has its 2 but no rating yet.
  await expect.poll(kept).toEqual({
    goals: [['Worry less', true]],
    steps: [
      ['Count five sounds', 2, 4],
      ['Leave the phone in the drawer', 9, undefined],
      ['Count five sounds', 2, undefined],
    ],
  })
  await page.reload()
  await button(page, 'Worry less').click()
  // Open steps come first, the finished one last. The repeated step shows the guess of 2, the
  // finished one the 4 it was rated.
  await expect(page.getByRole('listitem')).toHaveText([/drawer/, /looks: 2 out/, /was: 4 out/])
})
