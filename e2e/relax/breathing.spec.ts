import { expect, type Page } from '@playwright/test'
import type { ActivityContext } from '../../www/js/clientservices/activities/activity.ts'
import { accessibilityFaults } from '../support/accessibility.ts'
import { contextOf, newMember } from '../support/server.ts'
import { openWithSession } from '../support/session.ts'
import { test } from '../support/test.ts'

const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name, exact: true })

/** The radius of the circle, in pixels, as far as it can be seen. */
const sizeOfCircle = (page: Page) =>
  page.locator('.breathing-circle canvas').evaluate((canvas: HTMLCanvasElement) => {
    const middle = Math.round(canvas.height / 2)
    const { data } = canvas.getContext('2d')!.getImageData(middle, middle, middle * 0.78, 1)
    return Array.from({ length: data.length / 4 }, (_, at) => data[at * 4 + 3]!).filter((seen) => seen > 2)
      .length
  })

async function openExercise(page: Page, name: RegExp) {
  await page.getByRole('tab', { name: 'Explore' }).click()
  await button(page, 'Tools').click()
  await button(page, 'Relax').click()
  await button(page, 'OK, got it').click()
  await button(page, name).click()
}

async function completedOf(member: Awaited<ReturnType<typeof newMember>>, activity: string) {
  const { dailyActivities } = (await contextOf(member)).activityContext as ActivityContext
  return dailyActivities?.[activity]?.length
}

test('breathing begins with its help, rests in a pause, and leads back when it has counted', async ({
  page,
}) => {
  test.slow()
  const member = await newMember()
  await page.clock.install()
  await openWithSession(page, member)
  await openExercise(page, /^Deep breathing/)
  await page.getByLabel('Length of a breath').selectOption('5 seconds')
  await button(page, /^Start/).click()

  await expect(page.getByRole('heading', { name: 'Breathe with the circle' })).toBeFocused()
  expect(await accessibilityFaults(page)).toEqual([])
  await button(page, 'Continue').click()
  await button(page, 'Continue').click()
  await button(page, 'OK, got it').click()

  const words = page.getByRole('log')
  await expect(words).toHaveText('Breathe in', { timeout: 10_000 })
  expect(await accessibilityFaults(page)).toEqual([])
  await expect(words).toHaveText('Breathe out')
  await button(page, 'Pause').click()
  await expect(words).toHaveText('Paused')
  const size = await sizeOfCircle(page)
  expect(size).toBeGreaterThan(20)
  await page.clock.fastForward(60_000)
  expect(await sizeOfCircle(page)).toBe(size)
  await button(page, 'Continue').click()
  // To the last one, from wherever a busy machine has pressed the button.
  const breath = parseInt((await page.getByText(/of 8$/).textContent())!.replace('Breath ', ''))
  await page.clock.fastForward((8 - breath) * 5000 - 2000)
  await expect(page.getByText('Breath 8 of 8')).toBeVisible()

  await expect(words).toHaveText('All done', { timeout: 15_000 })
  await expect(page.getByRole('heading', { name: 'Relax' })).toBeVisible({ timeout: 15_000 })
  await expect.poll(() => completedOf(member, 'COMPLETED_BREATHING')).toBe(1)

  // The help is only shown once.
  await button(page, /^Deep breathing/).click()
  await button(page, /^Start/).click()
  await expect(words).toHaveText('Get ready...')
  await button(page, 'Go back').click()
  await button(page, 'Leave').click()
  await expect(button(page, /^Start/)).toBeVisible()
})

test('what the member has spoken is heard with each breath', async ({ page }) => {
  test.slow()
  const member = await newMember()
  await page.clock.install()
  await page.addInitScript(() => {
    const { play } = HTMLMediaElement.prototype
    const played: HTMLMediaElement[] = []
    Object.assign(window, { played })
    HTMLMediaElement.prototype.play = function () {
      played.push(this)
      return play.call(this)
    }
  })
  await openWithSession(page, member)
  await openExercise(page, /^Words for you/)
  await page.getByRole('combobox', { name: 'Words for you' }).selectOption('Record my own')
  await page.getByLabel('Length of a breath').selectOption('5 seconds')
  await button(page, /^Start/).click()
  await expect(page.getByRole('heading', { name: 'Your own words' })).toBeVisible()
  expect(await accessibilityFaults(page)).toEqual([])
  await button(page, 'OK, got it').click()

  await expect(page.getByText('5 seconds at most')).toBeVisible()
  expect(await accessibilityFaults(page)).toEqual([])
  await button(page, 'Record').click()
  await expect(page.getByRole('timer')).toHaveText(/^00:0[2-4]/)
  await button(page, 'Pause the recording').click()
  const spokenSoFar = (await page.getByRole('timer').textContent())!
  await button(page, 'Help').click()
  await button(page, 'Go back').click()
  await expect(page.getByRole('timer')).toHaveText(spokenSoFar)
  await button(page, 'Record').click()
  await expect(page.getByRole('timer')).toHaveText('00:05')
  await expect(button(page, 'Record')).toBeDisabled()
  await button(page, 'Continue').click()

  await button(page, 'Continue').click()
  await button(page, 'Continue').click()
  await button(page, 'OK, got it').click()
  await expect(page.getByRole('log')).toHaveText('Breathe in')
  const spoken = () =>
    page.evaluate(() => {
      const { played } = window as unknown as { played: HTMLMediaElement[] }
      const own = played.filter(({ src }) => !src.includes('/img/'))
      return own.map(({ volume, duration }) => ({ volume, isWhole: duration > 4 }))
    })
  await expect.poll(spoken).toEqual([{ volume: 0.5625, isWhole: true }])
  await page.reload()
  await expect.poll(spoken).toEqual([{ volume: 0.5625, isWhole: true }])
  await page.clock.fastForward(33_000)
  await expect(page.getByRole('heading', { name: 'Relax' })).toBeVisible({ timeout: 25_000 })
  await expect.poll(() => completedOf(member, 'COMPLETED_POSITIVE_VISUALIZATION')).toBe(1)
})
