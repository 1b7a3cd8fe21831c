import { expect, type Page } from '@playwright/test'
import { newMember, nextReply, server } from '../support/server.ts'
import { atHome, leaveAndReturn, openWithSession, signOut } from '../support/session.ts'
import { test } from '../support/test.ts'

type Credentials = { email: string; password: string }

const signInButton = (page: Page) => page.getByRole('button', { name: 'I have an account' })

async function signIn(page: Page, member: Credentials) {
  await signInButton(page).click()
  await submit(page, member)
}

async function submit(page: Page, { email, password }: Credentials) {
  await page.getByLabel('Email').fill(email)
  await page.getByLabel('Password', { exact: true }).fill(password)
  await page.keyboard.press('Enter')
}

/** The phone ends the app in the middle of whatever it does. Answers its next start. */
async function endAndStart(page: Page) {
  const isOver = page.waitForEvent('crash')
  const browser = await page.context().newCDPSession(page)
  browser.send('Page.crash').catch(() => {})
  await isOver
  const next = await page.context().newPage()
  await next.goto('/')
  return next
}

test('lets nobody past the lock who ends the app while it signs out', { tag: '@phone' }, async ({ page }) => {
  await openWithSession(page, await newMember({ passcode: '4711' }))
  await atHome(page)
  await leaveAndReturn(page)
  // This server never answers.
  await page.route(`${server}/app/account/logout`, () => {})
  const isSent = page.waitForRequest(/logout$/)
  await page.getByRole('button', { name: 'Forgot?' }).click()
  await page.getByRole('alertdialog').getByRole('button', { name: 'Sign out' }).click()
  await isSent
  await expect(signInButton(await endAndStart(page))).toBeVisible()
})

test('stays signed out when the app ends before all is wiped', { tag: '@phone' }, async ({ page }) => {
  await openWithSession(page, await newMember())
  await atHome(page)
  await page.route(`${server}/app/account/logout`, (route) => route.abort())
  // Something is still being written, and the wipe waits for its turn.
  await page.evaluate(() => void (crypto.subtle.encrypt = () => new Promise(() => {})))
  await signOut(page)
  await expect(signInButton(page)).toBeVisible()
  await expect(signInButton(await endAndStart(page))).toBeVisible()
})

test(
  'data that comes late does not get into the session of the next member',
  { tag: '@phone' },
  async ({ page }) => {
    const [first, second] = [await newMember({ name: 'Ana' }), await newMember({ name: 'Kim' })]
    await nextReply('/account/context', { to: first, status: 500 })
    await page.goto('/')
    await signIn(page, first)
    await expect(page.getByRole('alert')).toBeVisible()
    // That sign-in is over: nothing opens Home later.
    await leaveAndReturn(page)
    await submit(page, first)
    await atHome(page, 'Ana')
    await page.getByRole('button', { name: 'Not right now' }).click()

    await nextReply('/account/context', { to: first, delay: 3000 })
    const late = page.waitForRequest(/context$/)
    await leaveAndReturn(page)
    await late
    await signOut(page)
    await signIn(page, second)
    await atHome(page, 'Kim')
    await (await late).response()
    await atHome(page, 'Kim')
    await page.reload()
    await atHome(page, 'Kim')
  },
)

test('no button of the browser leads back into the session before', async ({ page }) => {
  await openWithSession(page, await newMember())
  await atHome(page)
  const screens = [
    ['/app/account/notifications', 'Notifications'],
    ['/app/account/languages', 'Your language'],
    ['/app/home', 'Robin'],
  ] as const
  for (const [address, title] of screens) {
    await page.evaluate((hash) => void (location.hash = hash), address)
    // The address is there before its screen.
    await expect(page.getByRole('heading', { name: title })).toBeVisible()
    await expect(page).toHaveURL(new RegExp(`${address}$`))
  }
  await signOut(page)
  await signIn(page, await newMember({ name: 'Kim' }))
  await atHome(page, 'Kim')
  await page.goForward()
  await expect(page).toHaveURL(/home$/)
  // Where the browser was before the app.
  await page.goBack()
  await expect(page).toHaveURL(/empty$/)
})

test('a sign-out in one tab ends the others, which go on with the next member', async ({ context }) => {
  const [tab, other] = [await context.newPage(), await context.newPage()]
  await openWithSession(tab, await newMember())
  await other.goto('/')
  await atHome(other)
  await signOut(tab)
  await expect(signInButton(other)).toBeVisible()
  await signIn(tab, await newMember({ name: 'Kim' }))
  await atHome(tab, 'Kim')
  await leaveAndReturn(other)
  await atHome(other, 'Kim')
  await tab.reload()
  await atHome(tab, 'Kim')
})
