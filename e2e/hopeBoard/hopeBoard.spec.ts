import { expect, type Page } from '@playwright/test'
import { accessibilityFaults } from '../support/accessibility.ts'
import { choosePicture } from '../support/picture.ts'
import { newMember, nextReply, requestsOf } from '../support/server.ts'
import { atHome, hasStoredDraft, openWithSession } from '../support/session.ts'
import { test } from '../support/test.ts'

const introduced = { completed_hope_intro: 'true' }
const posts = (page: Page) => page.getByRole('article')
const press = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).click()

async function openBoard(page: Page) {
  const member = await newMember({ preferences: introduced })
  await openWithSession(page, member)
  await atHome(page)
  await page.goto('/#/app/feed')
  await expect(page.getByRole('heading', { name: 'Your hope board' })).toBeVisible()
  return member
}

async function startPost(page: Page) {
  await press(page, 'Add to your hope board')
  await press(page, 'Add words or a picture')
}

test('a picture stays in its window until the server has it, and stands on the board once', async ({
  page,
}) => {
  const member = await openBoard(page)
  await expect(page.getByText('There’s room here for everything that’s good for you.')).toBeVisible()
  await startPost(page)
  await choosePicture(page)
  await page.getByRole('textbox').fill('Miso '.repeat(103))
  await expect(page.getByRole('textbox')).toHaveAccessibleDescription(/at most 512 characters/)
  await expect(page.getByRole('button', { name: 'Put it on my board' })).toBeDisabled()
  await page.getByRole('textbox').fill('Miso, unimpressed')

  // The way of the picture breaks off.
  await page.route('**/uploads/**', (route) => route.abort(), { times: 1 })
  await press(page, 'Put it on my board')
  await expect(page.getByText('Your picture didn’t get through.')).toBeVisible()
  await press(page, 'OK, got it')

  // The picture arrives, and so does the post; only nobody hears of it.
  const sent = page.waitForRequest((request) => request.method() === 'PUT')
  await nextReply('/groups/post', { to: member, lost: 'reply' })
  await nextReply('/groups/posts/newer', { to: member, status: 500 })
  await press(page, 'Put it on my board')
  const headers = await (await sent).allHeaders()
  expect(headers).toMatchObject({ 'content-type': 'image/jpeg', 'x-amz-server-side-encryption': 'AES256' })
  expect(headers).not.toHaveProperty('session')
  await press(page, 'OK, got it')
  await page.getByRole('textbox').fill('Miso, very unimpressed')
  await press(page, 'Put it on my board')

  await expect(posts(page)).toHaveCount(1)
  await expect(posts(page)).toContainText('Miso, very unimpressed')
  const size = () =>
    posts(page)
      .getByRole('img')
      .evaluate((image: HTMLImageElement) => [image.naturalWidth, image.naturalHeight])
  await expect.poll(size).toEqual([512, 1024])
  await page.reload()
  await expect(posts(page)).toHaveCount(1)
  expect(await accessibilityFaults(page)).toEqual([])
  const activities = await requestsOf(member, '/account/activity/v2')
  expect(activities).toHaveLength(1)
})

test('what is handed in is offered once, and posted only when it is wanted', async ({ page }) => {
  await openBoard(page)
  const quote = 'http://localhost/quote.svg'
  await page.route(quote, (route) =>
    route.fulfill({
      contentType: 'image/svg+xml',
      body: '<svg xmlns="http://www.w3.org/2000/svg" width="9" height="9"/>',
    }),
  )
  await page.goto('/#/app/home')
  await atHome(page)
  await page.goto('/#/app/feed?contentToAdd=Breathe')
  await expect(page.getByRole('textbox')).toHaveValue('Breathe')
  await press(page, 'Put it on my board')
  await expect(page.getByRole('textbox')).toBeHidden()
  await expect(posts(page)).toHaveCount(0)
  await page.reload()
  await expect(page.getByText('There’s room here for everything that’s good for you.')).toBeVisible()
  await expect(page.getByRole('textbox')).toBeHidden()

  await page.goto('/#/app/home')
  await atHome(page)
  await page.goto(`/#/app/feed?contentType=image&contentToAdd=${encodeURIComponent(quote)}`)
  await press(page, 'Put it on my board')
  await expect(posts(page).getByRole('img')).toHaveAttribute('src', quote)
})

test('words are changed and deleted; a half-written one outlives the end of the app', async ({ page }) => {
  const member = await openBoard(page)
  await startPost(page)
  await page.getByRole('textbox').fill('I can do')
  await hasStoredDraft(page, 'I can do')
  await page.reload()
  await startPost(page)
  await expect(page.getByRole('textbox')).toHaveValue('I can do')
  await page.getByRole('textbox').fill('I can do hard things')
  await press(page, 'Put it on my board')
  await expect(posts(page)).toContainText('I can do hard things')

  await press(page, 'Change or delete')
  await press(page, 'Edit')
  await page.getByRole('textbox').fill('I do hard things')
  await hasStoredDraft(page, 'I do hard things')
  await page.reload()
  await press(page, 'Change or delete')
  await press(page, 'Edit')
  await expect(page.getByRole('textbox')).toHaveValue('I do hard things')
  // Whoever does not wait for the server is not asked.
  await nextReply('/groups/post', { to: member, delay: 3000 })
  await press(page, 'Update')
  await page.getByRole('dialog').getByRole('button', { name: 'Go back' }).click()
  await expect(page.getByRole('dialog')).toHaveCount(0)
  await expect(posts(page)).toContainText('I do hard things')

  await page.context().setOffline(true)
  await press(page, 'Add to your hope board')
  await expect(page.getByText('You’re offline.')).toBeVisible()
  await press(page, 'OK, got it')
  await page.context().setOffline(false)

  await press(page, 'Change or delete')
  await press(page, 'Delete')
  await press(page, 'Remove')
  await expect(posts(page)).toHaveCount(0)

  // The next one is begun while the first is on its way.
  await nextReply('/groups/post', { to: member, delay: 3000 })
  for (const words of ['The first thing', 'The second thing']) {
    await startPost(page)
    await page.getByRole('textbox').fill(words)
    await press(page, 'Put it on my board')
    if (words === 'The first thing')
      await page.getByRole('dialog').getByRole('button', { name: 'Go back' }).click()
  }
  await expect(posts(page)).toHaveText([/The second thing/, /The first thing/])
})

test('opened before the phone knows the member, the board is theirs, and greets nobody as new', async ({
  page,
}) => {
  const member = await newMember({ preferences: introduced })
  await nextReply('/account/context', { to: member, delay: 1500 })
  const context = page.waitForResponse('**/account/context')
  await openWithSession(page, member)
  await page.getByRole('tab').first().waitFor()
  await page.goto('/#/app/feed')
  await expect(page.getByRole('heading', { name: 'Your hope board' })).toBeVisible()
  await context
  await expect(page.getByText('There’s room here for everything that’s good for you.')).toBeVisible()
  await expect(page.getByRole('dialog')).toHaveCount(0)
})

test('it opens from the words for today, a suggestion, a collection and a journey, and leads back there', async ({
  page,
}) => {
  test.slow()
  const preferences = { ...introduced, completed_journey_intro_5: 'true' }
  await openWithSession(page, await newMember({ preferences }))
  await atHome(page)
  const board = page.getByRole('heading', { name: 'Your hope board', level: 1 })
  const leadsBackTo = async (address: RegExp) => {
    await expect(board).toBeVisible()
    // The new post may stand there before its window has gone.
    await expect(page.getByRole('dialog')).toHaveCount(0)
    await press(page, 'Go back')
    await expect(page).toHaveURL(address)
    await expect(board).toBeHidden()
  }

  await page.getByRole('button', { name: /^Words for today/ }).press('Enter')
  await press(page, 'Add')
  await press(page, 'Put it on my board')
  await expect(posts(page).getByRole('img')).toBeVisible()
  await leadsBackTo(/home$/)

  await press(page, 'Add your mood')
  await page.getByRole('slider', { name: 'Your mood' }).press('End')
  await press(page, 'Done')
  await page.getByRole('button', { name: /^Hope/ }).click()
  await leadsBackTo(/home$/)

  await page.getByRole('tab', { name: 'Explore' }).click()
  await page.getByRole('button', { name: 'After a hard day' }).first().click()
  await press(page, 'Your hope board')
  await leadsBackTo(/collection\/10$/)

  await page.goto('/#/app/tools/paths/5/days/501')
  await expect(page.getByRole('heading', { name: 'A first pause' })).toBeVisible()
  await page.goto('/#/app/tools/paths/feed')
  await leadsBackTo(/days\/501$/)
})
