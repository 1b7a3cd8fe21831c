import { expect, type Page, type Route } from '@playwright/test'
import type { GroupPostsReply } from '../../www/js/clientservices/community/groups.ts'
import { accessibilityFaults } from '../support/accessibility.ts'
import { newMember, nextReply, postAs } from '../support/server.ts'
import { atHome, leaveAndReturn, openWithSession } from '../support/session.ts'
import { test } from '../support/test.ts'
import { frames, takesTouches } from '../support/touches.ts'

const rulesAccepted = {
  viewed_community_rules: 'true',
  last_viewed_community_rules: new Date().toISOString().slice(0, 10),
  completed_social_intro: 'true',
}

const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name, exact: true })
const posts = (page: Page) => page.getByRole('list', { name: 'From the communities' })
const writeInHeader = (page: Page) => page.locator('.cover').getByRole('button', { name: 'Write a post' })
const writeInBar = (page: Page) => page.locator('.bar').getByRole('button', { name: 'Write a post' })
const scrolled = (page: Page) =>
  page.evaluate(() => Math.round([...document.querySelectorAll('.shown [data-scroller]')].at(-1)!.scrollTop))

/** As if the community had so many posts, a thousand a page. The server knows all of them as the one given. */
async function fillWith(page: Page, total: number, known: number) {
  await page.route(/\/groups\/post.*\b1\d{5}\b/, (route) =>
    route.continue({
      url: route
        .request()
        .url()
        .replace(/\b1\d{5}\b/, String(known)),
    }),
  )
  await page.route(/\/groups\/posts\?/, async (route: Route) => {
    const response = await route.fetch()
    const reply = (await response.json()) as GroupPostsReply
    const from = (Number(new URL(route.request().url()).searchParams.get('offset')) / 25) * 1000
    const length = Math.max(0, Math.min(1000, total - from))
    const groupPosts = Array.from({ length }, (_, index) => {
      const number = from + index + 1
      const title = `Post ${number}. ${'One good thing a day. '.repeat(number % 5)}`
      const people = { creatorId: 5000 + (number % 30), creatorNickname: `Member${number % 30}` }
      const createdAt = Date.now() - number * 60_000
      return { id: 100_000 + number, groupId: 4, title, createdAt, ups: 3, score: 3, comments: 0, ...people }
    })
    await route.fulfill({
      response,
      json: { ...reply, groupPostsContext: { groupPosts, groupPostData: [] } },
    })
  })
}

test('a new member accepts the rules and reads; the header makes way for the wheel and for keys', async ({
  page,
}) => {
  test.slow()
  await openWithSession(page, await newMember())
  await atHome(page)
  await page.getByRole('tab', { name: 'Community' }).click()
  await button(page, 'OK, got it').click()
  expect(await accessibilityFaults(page)).toEqual([])
  await button(page, 'Gratitude').first().click()
  for (let rule = 1; rule < 5; rule++) await button(page, 'Next').click()
  await button(page, 'OK, got it').click()

  await expect(posts(page).getByRole('listitem').first()).toBeVisible()
  await expect(writeInHeader(page)).toBeVisible()
  expect(await accessibilityFaults(page)).toEqual([])
  await takesTouches(page)
  await page.mouse.move(200, 600)
  await page.mouse.wheel(0, 60)
  await expect(writeInBar(page)).toBeVisible()
  // It still moves a little.
  await frames(page)
  await page.mouse.wheel(0, -60)
  await expect(writeInHeader(page)).toBeInViewport({ ratio: 1 })

  await button(page, 'Popular').focus()
  await page.keyboard.press('Tab')
  await expect(writeInBar(page)).toBeVisible()
  expect(await accessibilityFaults(page)).toEqual([])
  await page.keyboard.press('Home')
  await expect(writeInHeader(page)).toBeInViewport({ ratio: 1 })

  await button(page, 'Go back').click()
  await expect(page.getByRole('heading', { name: 'Community', exact: true })).toBeVisible()
})

test('after a look at a post the member goes on where they were among thousands', async ({ page }) => {
  const member = await newMember({ preferences: rulesAccepted, nickname: 'Ada' })
  const post = { groupId: 6, title: 'One good thing a day' }
  await fillWith(page, 5000, (await postAs<{ id: number }>(member, '/groups/post', post)).id)
  await openWithSession(page, member)
  await atHome(page)
  await page.goto('/#/app/communities/posts?groupId=4&order=hotness')
  await expect(posts(page)).toContainText('Post 1.')
  await takesTouches(page)
  await page.mouse.move(200, 600)
  await expect
    .poll(async () => {
      await page.mouse.wheel(0, 150_000)
      return posts(page).getByRole('listitem').last().getAttribute('aria-posinset')
    })
    .toBe('5000')
  const end = await scrolled(page)
  await page.mouse.wheel(0, -300_000)
  await expect.poll(() => scrolled(page)).toBeLessThan(end - 200_000)
  // The heights of posts that were never in sight are found out now.
  await frames(page)
  // One that can be tapped as it stands: the list is not moved for it.
  const text = await page.evaluate(
    () =>
      [...document.querySelectorAll('.shown .community-post')].find(
        (post) => post.getBoundingClientRect().top > 200,
      )!.textContent,
  )
  const theirs = page.locator('.shown').getByText(/Post \d+/.exec(text)![0])
  let place = 0
  // On a busy machine the list may still move under the finger.
  await expect(async () => {
    place = (await theirs.boundingBox())!.y
    await theirs.click({ timeout: 2000 })
    await expect(page.getByRole('heading', { name: 'Conversation' })).toBeVisible({ timeout: 5000 })
  }).toPass()
  await button(page, 'Go back').click()
  await expect(theirs).toBeInViewport()
  expect((await theirs.boundingBox())!.y).toBeCloseTo(place, 0)
})

test('a new post stands in sight, also after a screen reader’s editor, which is a page', async ({
  page,
  phone,
}) => {
  phone.hasScreenReader = true
  await openWithSession(page, await newMember({ preferences: rulesAccepted, nickname: 'Ada' }))
  await atHome(page)
  await page.goto('/#/app/communities/posts?groupId=4&order=hotness')
  await expect(posts(page)).toBeVisible()
  await takesTouches(page)
  await page.mouse.move(200, 600)
  await page.mouse.wheel(0, 900)
  await writeInBar(page).click()
  await page.getByRole('textbox').fill('The kettle sang today, and so did I')
  await button(page, 'Post').click()
  await expect(posts(page).getByText('The kettle sang today, and so did I')).toBeInViewport()
})

test('the header gives way to a finger also where the browser does not tell that the page stands still', async ({
  page,
}) => {
  await page.addInitScript(() => {
    Reflect.deleteProperty(window, 'onscrollend')
    window.addEventListener('scrollend', (event) => event.stopImmediatePropagation(), true)
  })
  await openWithSession(page, await newMember({ preferences: rulesAccepted }))
  await atHome(page)
  await page.goto('/#/app/communities/posts?groupId=4&order=hotness')
  await expect(posts(page)).toBeVisible()
  const phone = await page.context().newCDPSession(page)
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...places: number[]) =>
    phone.send('Input.dispatchTouchEvent', { type, touchPoints: places.map((y) => ({ x: 200, y })) })
  await takesTouches(page)
  await touch('touchStart', 600)
  for (let y = 590; y >= 500; y -= 10) await touch('touchMove', y)
  // The finger rests.
  await page.waitForTimeout(400)
  const held = await scrolled(page)
  await expect(writeInHeader(page)).toBeVisible()
  await touch('touchEnd')
  await expect(writeInBar(page)).toBeVisible()
  expect(await scrolled(page)).toBeGreaterThan(held)
})

test('what others write while the member is in another app waits for them on top, and moves nothing', async ({
  page,
}) => {
  const [ada, ben] = [await newMember({ preferences: rulesAccepted }), await newMember({ nickname: 'Ben' })]
  await openWithSession(page, ada)
  await atHome(page)
  await page.goto('/#/app/communities/posts?groupId=9&order=hotness')
  await expect(posts(page)).toBeVisible()
  const title = 'The first snow, and nobody to show it to but you'
  const { id: postId } = await postAs<{ id: number }>(ben, '/groups/post', { groupId: 9, title })
  await leaveAndReturn(page)
  await expect(posts(page).getByRole('listitem').first()).toContainText(title)
  // The list measures what is new.
  await frames(page)
  expect(await scrolled(page)).toBe(0)
  await expect(writeInHeader(page)).toBeInViewport({ ratio: 1 })

  await page.getByText(title).first().click()
  await expect(page.getByText('Nobody has answered yet')).toBeVisible()
  await postAs(ben, '/groups/post/comment', { postId, groupId: 9, title: 'It is still falling' })
  await leaveAndReturn(page)
  await expect(page.getByRole('list', { name: 'Comments' })).toContainText('It is still falling')
  const post = page.getByRole('article').filter({ has: page.getByRole('heading', { name: title }) })
  await expect(post.getByRole('button', { name: '1 comment' })).toBeVisible()

  // A day later, a notification leads there again.
  await button(page, 'Go back').click()
  await expect(page).toHaveURL(/groupId=9/)
  await postAs(ben, '/groups/post/comment', { postId, groupId: 9, title: 'And it stays' })
  await page.goto(`/#/app/groups/posts/comments?postId=${postId}`)
  await expect(post.getByRole('button', { name: '2 comments' })).toBeVisible()
})

test('a refusing and a missing server are told of, and nobody is left with an empty page', async ({
  page,
  context,
}) => {
  test.slow()
  const member = await newMember({ preferences: rulesAccepted })
  await openWithSession(page, member)
  await atHome(page)
  await nextReply('/groups/public', { to: member, status: 500 })
  await page.getByRole('tab', { name: 'Community' }).click()
  await expect(page.getByText('This page can’t be shown right now.')).toBeVisible()
  await button(page, 'Try again').click()
  await nextReply('/groups/posts', { to: member, status: 500 })
  await button(page, 'Small steps').click()
  await button(page, 'Try again').click()
  await expect(posts(page)).toBeVisible()
  await button(page, 'Go back').click()

  await context.setOffline(true)
  await button(page, 'Words to keep').click()
  await page.getByRole('alertdialog').getByRole('button', { name: 'OK, got it' }).click()
  await expect(button(page, 'Words to keep')).toBeVisible()
})
