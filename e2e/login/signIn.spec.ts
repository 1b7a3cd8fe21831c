import { expect, type Page } from '@playwright/test'
import { contextOf, lastCode, newMember, nextReply, requestsOf } from '../support/server.ts'
import { atHome, leaveAndReturn } from '../support/session.ts'
import { test } from '../support/test.ts'

async function openSignIn(page: Page) {
  await page.goto('/')
  await page.getByRole('button', { name: 'I have an account' }).click()
}

async function signIn(page: Page, { email, password }: { email: string; password: string }) {
  await page.getByLabel('Email').fill(email)
  await page.getByLabel('Password', { exact: true }).fill(password)
  await page.keyboard.press('Enter')
}

test(
  'signs in after every way to get it wrong, and stays signed in',
  { tag: '@phone' },
  async ({ page, context }) => {
    const member = await newMember()
    await openSignIn(page)
    await signIn(page, { email: 'robin', password: '' })
    await expect(page.getByText('This email address isn’t complete.')).toBeVisible()
    await expect(page.getByLabel('Email')).toBeFocused()

    await signIn(page, { email: member.email, password: 'Something-else-1' })
    await expect(page.getByRole('alert')).toContainText('don’t match')
    await page.getByLabel('Email').fill(member.email)
    await expect(page.getByRole('alert')).toHaveCount(0)
    await context.setOffline(true)
    await signIn(page, member)
    await expect(page.getByRole('alert')).toContainText('can’t reach our server')
    await context.setOffline(false)

    // Nothing that was typed is lost.
    await nextReply('/account/login', { to: member, delay: 1500 })
    await page.getByRole('button', { name: 'Sign in', exact: true }).click()
    await expect(page.getByRole('dialog', { name: 'Signing in…' })).toBeVisible()
    await atHome(page)
    await expect(page.getByRole('heading', { name: 'Robin' })).toBeFocused()
    await page.reload()
    await atHome(page)
  },
)

test('asks for the network before anything is typed', async ({ page, context }) => {
  await page.goto('/')
  await expect(page.getByRole('button', { name: 'Get started' })).toBeVisible()
  await context.setOffline(true)
  await page.getByRole('button', { name: 'I have an account' }).click()
  await expect(page.getByRole('alertdialog')).toContainText('You’re offline')
})

test('signs in with a code by e-mail', async ({ page }) => {
  const member = await newMember({ twoFactor: 'email' })
  await openSignIn(page)
  await signIn(page, member)
  const code = page.getByLabel('Your code')
  await code.fill('000000')
  await page.getByRole('button', { name: 'Verify' }).click()
  await expect(page.getByRole('alert')).toContainText('That code isn’t right')

  const first = await lastCode(member.email)
  await page.getByRole('button', { name: 'Send a new code' }).click()
  await expect(page.getByText('We’ve sent a new code to your email address')).toBeVisible()
  await expect(code).toHaveValue('')
  const second = await lastCode(member.email)
  expect(second).not.toBe(first)
  await code.fill(second)
  await page.keyboard.press('Enter')
  // The account has no phone for its codes yet: that comes next, and cannot be put off.
  await expect(page.getByRole('heading', { name: 'Keep your account safe' })).toBeVisible()

  await page.getByLabel('Mobile number').fill('+1 202 555 0143')
  await page.getByRole('button', { name: 'Continue' }).click()
  const enrolment = page.getByRole('dialog', { name: 'Keep your account safe' })
  await enrolment.getByLabel('Code from the text message').fill(await lastCode('+1 202 555 0143'))
  await page.getByRole('button', { name: 'Confirm' }).click()
  await atHome(page)
  await expect.poll(() => contextOf(member)).toMatchObject({ accountUser: { user: { twoFactor: 'sms' } } })
})

test('signs in with a code by text message, and can go back from it', async ({ page }) => {
  const member = await newMember({ twoFactor: 'sms' })
  await openSignIn(page)
  await signIn(page, member)
  await expect(page.getByText(`*******${member.phone.slice(-4)}`)).toBeVisible()
  await page.getByRole('button', { name: 'Go back' }).click()
  await page.getByRole('button', { name: 'Sign in', exact: true }).click()
  await expect(page.getByLabel('Your code')).toBeVisible()
  await page.getByLabel('Your code').fill(await lastCode(member.phone))
  await page.getByRole('button', { name: 'Verify' }).click()
  await atHome(page)
})

for (const twoFactor of ['email', 'sms'] as const)
  test(`takes the code also when the phone has ended the app while it was read: ${twoFactor}`, async ({
    page,
    phone,
  }) => {
    const member = await newMember({ twoFactor })
    await openSignIn(page)
    await signIn(page, member)
    await expect(page.getByLabel('Your code')).toBeVisible()
    await phone.leaveApp()
    await phone.hasStored()
    await phone.killApp()

    const started = await phone.startApp()
    const codeWindow = started.getByRole('dialog')
    await expect(
      codeWindow.getByText(twoFactor === 'sms' ? member.phone.slice(-4) : member.email),
    ).toBeVisible()
    await codeWindow
      .getByLabel('Your code')
      .fill(await lastCode(twoFactor === 'sms' ? member.phone : member.email))
    await codeWindow.getByRole('button', { name: 'Verify' }).click()
    await expect(started).toHaveURL(/home$/)
  })

test('lets a member in on the way back into the app whose data did not arrive after the code', async ({
  page,
}) => {
  const member = await newMember({ twoFactor: 'sms' })
  await openSignIn(page)
  await signIn(page, member)
  await page.getByLabel('Your code').fill(await lastCode(member.phone))
  await nextReply('/account/context', { to: member, lost: 'reply' })
  await page.getByRole('button', { name: 'Verify' }).click()
  await expect(page.getByRole('alert')).toContainText('your data didn’t load')
  await leaveAndReturn(page)
  await atHome(page)
  await expect(page.getByRole('dialog')).toHaveCount(0)
})

test('replaces a forgotten password', async ({ page }) => {
  const member = await newMember()
  // The way of a link; the button "Forgot your password?" leads to the same form.
  await page.goto('/#/app/login?reset=true')
  await page.getByLabel('Email').fill(member.email)
  await nextReply('/account/requestPasswordReset', { to: member, lost: 'request' })
  await page.getByRole('button', { name: 'Reset password' }).click()
  await expect(page.getByRole('alert')).toContainText('can’t reach our server')
  await page.getByRole('button', { name: 'Reset password' }).click()
  await expect(page.getByRole('dialog', { name: 'Check your email' })).toBeVisible()
  await page.getByRole('button', { name: 'OK, got it' }).click()

  const mailed = await lastCode(member.email)
  await page.getByRole('button', { name: 'I have an account' }).click()
  await signIn(page, { email: member.email, password: mailed })
  await expect(page.getByLabel('Current password')).toHaveAttribute('enterkeyhint', 'next')
  await page.getByLabel('Current password').fill(mailed)
  await page.getByRole('textbox', { name: 'New password', exact: true }).fill('Silent-Lake-9')
  await expect(page.getByText('Strong password')).toBeVisible()
  await page.getByLabel('Repeat new password').fill('Silent-Lake-9')
  await expect(page.getByLabel('Repeat new password')).toHaveAttribute('enterkeyhint', 'go')
  await page.getByRole('button', { name: 'Save password' }).click()
  await expect(page.getByText('Your password has been changed').first()).toBeVisible()
  await atHome(page)
  await expect.poll(() => requestsOf(member, '/account/changePassword')).toHaveLength(1)
})
