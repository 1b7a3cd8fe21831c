/*
 * These tests answer questionnaires as a member would and compare the result with what the server
 * holds. A member is made with one questionnaire waiting; `choose` gives an answer once the right
 * question shows, and `keptBy` and `answersOf` read the stored state. Along the way replies are
 * delayed or lost, the network goes away and the page is reloaded, and no answer may be lost or
 * changed by it.
 */
import { expect, type Page } from '@playwright/test'
import type { AssessmentRequest } from '../../www/js/clientservices/assessments/assessments.ts'
import { accessibilityFaults } from '../support/accessibility.ts'
import { contextOf, newMember, nextReply } from '../support/server.ts'
import { openWithSession } from '../support/session.ts'
import { test } from '../support/test.ts'

/**
 * These numbers choose the questionnaires for `newMember` and also stand in the addresses of the
 * app and the server.
 */
const DASS = 6
const PHQ9 = 7
const SLEEP = 8

type Member = Awaited<ReturnType<typeof newMember>>

/**
 * Taking the first request is enough, since the members here get a single questionnaire. With
 * none, `requests[0]` would be undefined in spite of the `!`.
 */
async function keptBy(member: Member) {
  const { requests } = (await contextOf(member)).assessmentContext as { requests: AssessmentRequest[] }
  return requests[0]!
}

/** The places of the options that the server holds, counted from 0. */
async function answersOf(member: Member) {
  // The last two digits of a choice's id count the options from 1: an id ending in 03 gives 3 - 1
  // = 2. The result is undefined as long as no answers are stored.
  const { userAssessment } = await keptBy(member)
  return userAssessment?.assessmentAnswers?.map(({ choiceId }) => (choiceId! % 100) - 1)
}

/** By its number, as the counter shows it. */
const shows = (page: Page, place: string) =>
  expect(page.locator('.counter-label')).toHaveText(new RegExp(`^${place}/`))

/**
 * Waits for the counter first; otherwise a quick tap could land on the question before, which is
 * still on the screen.
 */
async function choose(page: Page, place: string, option: number) {
  await shows(page, place)
  await page.getByRole('option').nth(option).click()
}

test('the weekly check-in is answered, left, resumed on another day and scored, also after a lost reply', async ({
  page,
  context,
}) => {
  // Gives the test three times the usual time, as it answers 21 questions with waits in between.
  test.slow()
  const member = await newMember({ questionnaires: [DASS] })
  await openWithSession(page, member, { asksForMood: true })
  const card = page.getByRole('button', { name: 'How was your week?' })
  await card.click()
  await page.getByRole('button', { name: 'Start now' }).click()

  // The later of two taps counts, also while the first answer is being saved.
  const { id } = await keptBy(member)
  // Answers are saved under this address, which holds the id of the request, so the id has to be
  // read from the server first.
  const address = `/assessments/${DASS}/request/${id}`
  await nextReply(address, { to: member, delay: 1500 })
  await choose(page, '01', 3)
  // The reply to the first tap is held back for 1.5 seconds, so the counter still stands at 01.
  // The third tap, the first option, comes while the page is marked busy, and it is the one that
  // must be stored.
  await choose(page, '01', 2)
  await page.locator('[aria-busy=true]').waitFor()
  await choose(page, '01', 0)
  await choose(page, '02', 1)
  await shows(page, '03')
  expect(await accessibilityFaults(page)).toEqual([])
  await context.setOffline(true)
  await choose(page, '03', 2)
  // Without a network the answer isn't taken and the counter stays at 03, so the same option is
  // chosen again once the connection is back.
  await page.getByRole('button', { name: 'OK, got it' }).click()
  await context.setOffline(false)
  await choose(page, '03', 2)
  await shows(page, '04')
  await page.getByRole('button', { name: 'Go back' }).click()
  await shows(page, '03')
  await expect(page.getByRole('option', { selected: true })).toHaveText(/considerable/)

  await page.goto('/#/app/home')
  await page.reload()
  await card.click()
  // Starting at 04 shows that the place outlived the reload. The option follows from the number:
  // question 4 takes 4 % 4 = 0, question 7 takes 3.
  for (let place = 4; place <= 14; place++) await choose(page, String(place).padStart(2, '0'), place % 4)
  // Leaves in the middle once more, this time within the running app; the card must then lead on
  // to question 15.
  await page.getByRole('button', { name: 'Not right now' }).click()
  await card.click()
  await page.getByRole('button', { name: 'Continue' }).click()
  for (let place = 15; place <= 20; place++) await choose(page, String(place), place % 4)

  await shows(page, '21')
  // The server stores the last answer, but two replies in a row get lost. The member sees a
  // message, and the card must still go away, because the check-in is complete.
  await nextReply(address, { to: member, lost: 'reply', times: 2 })
  await choose(page, '21', 1)
  await page.getByRole('button', { name: 'OK, got it' }).click()
  await expect(card).toBeHidden()
  // The options expected for questions 1 to 21: 0, 1 and 2 for the first three, then 17 values for
  // questions 4 to 20, where index 0 gives 4 % 4 = 0 and index 16 gives 20 % 4 = 0, and 1 for the
  // last.
  const given = [0, 1, 2, ...Array.from({ length: 17 }, (_, index) => (index + 4) % 4), 1]
  await expect.poll(() => answersOf(member)).toEqual(given)
  expect((await keptBy(member)).userAssessment?.scores).toHaveLength(3)
})

test('thoughts of self-harm are answered with help that stays on top of the results', async ({ page }) => {
  const member = await newMember({ questionnaires: [PHQ9] })
  await openWithSession(page, member)
  await page.getByRole('tab').first().waitFor()
  const { id } = await keptBy(member)
  await page.goto(`/#/app/assessments/${PHQ9}/assessment-requests/${id}/parts/0/intro`)
  await page.getByRole('button', { name: 'Start now' }).click()
  for (let place = 1; place <= 9; place++) {
    await shows(page, `0${place}`)
    // By keyboard.
    await page.getByRole('option').first().focus()
    // Moves from the first option to the second, which Enter then picks. Nine questions at one
    // point each make the 9 of 27 expected below.
    await page.keyboard.press('ArrowDown')
    await page.keyboard.press('Enter')
  }
  const dialog = page.getByRole('alertdialog')
  const help = dialog.getByRole('link', { name: '911' })
  // Whom to call and to text shows at once on the smallest phone, and a hand that shakes can hit it.
  await page.setViewportSize({ width: 320, height: 568 })
  for (const number of [
    help,
    dialog.getByRole('link', { name: 'Call 988' }),
    dialog.getByRole('link', { name: 'Text 988' }),
  ]) {
    // A ratio of 1 asks for the whole link to be in view, not just an edge of it.
    await expect(number).toBeInViewport({ ratio: 1 })
    expect((await number.boundingBox())!.height).toBeGreaterThanOrEqual(48)
  }
  // Nothing of it is cut off in the largest letters.
  const enlarge = (isOn: boolean) =>
    page.evaluate((on) => {
      document.documentElement.classList.toggle('text-zoom-accessibility-medium', on)
    }, isOn)
  await enlarge(true)
  // The difference is 0 as long as nothing in the dialog is wider than the dialog itself.
  expect(await dialog.evaluate((box) => box.scrollWidth - box.clientWidth)).toBe(0)
  await enlarge(false)
  // The results lie behind the help, so they only have to be in the document. The help must still
  // be visible after they have arrived.
  await expect(page.getByText('Low mood: mild.')).toBeAttached()
  await expect(help).toBeVisible()
  await page.getByRole('button', { name: 'OK, got it' }).click()
  await expect(page.getByRole('button', { name: '9 of 27, Low mood' })).toBeVisible()
  expect(await accessibilityFaults(page, '[role=dialog]')).toEqual([])
  await page.getByRole('button', { name: 'Done' }).click()

  await page.goto('/#/app/progress/moodTab?tab=assessments')
  await page.getByRole('button', { name: /^Score: 9/ }).click()
  await page.getByRole('button', { name: 'Go back' }).click()
  expect(await accessibilityFaults(page)).toEqual([])
})

test('a number of 0 and answers in the member’s own words arrive as given', async ({ page }) => {
  const member = await newMember({ questionnaires: [SLEEP] })
  await openWithSession(page, member)
  await page.getByRole('tab').first().waitFor()
  const { id } = await keptBy(member)
  await page.goto(`/#/app/assessments/${SLEEP}/assessment-requests/${id}/parts/0/intro`)
  await page.getByRole('button', { name: 'Start now' }).click()
  await choose(page, '01', 2)
  const proceed = page.getByRole('button', { name: 'Continue' })
  const nights = page.getByLabel('Nights')
  await nights.fill('8')
  await expect(page.getByText('Please enter a number from 0 to 7.')).toBeVisible()
  // A fraction and an empty field must both keep the member from going on.
  for (const entry of ['2.5', '']) {
    await nights.fill(entry)
    await expect(proceed).toBeDisabled()
  }
  // Zero is a real answer and must not be mistaken for an empty field.
  await nights.fill('0')
  await proceed.click()

  await expect(proceed).toBeDisabled()
  // "None" is missing from the answer stored at the end: choosing something else takes it back.
  await page.getByRole('option', { name: 'None' }).click()
  await page.getByRole('button', { name: 'In my own words' }).click()
  await page.getByRole('textbox').fill('The dog, and its dreams')
  await page.getByRole('button', { name: 'Add' }).click()
  await page.getByRole('option', { name: 'Pain' }).click()
  await proceed.click()
  await expect(page.getByText('Nicely done')).toBeVisible()
  // The number entered is stored as `choiceId`, here 0. The texts are joined by commas, with
  // "Pain" before the member's own words though it was chosen after them, and those words keep
  // their own comma. The empty object accepts whatever the first answer holds.
  expect((await keptBy(member)).userAssessment).toMatchObject({
    status: 'COMPLETE',
    assessmentAnswers: [{}, { choiceId: 0 }, { answerText: 'Pain,The dog, and its dreams' }],
  })
})
