import { expect } from '@playwright/test'
import { newMember, server } from '../support/server.ts'
import { atHome, openWithSession } from '../support/session.ts'
import { test } from '../support/test.ts'

test('signs a therapist out where no lock screen guards the phone, and says why', async ({ page }) => {
  await openWithSession(page, await newMember({ roles: ['PRACTITIONER'] }))
  const reason = page.getByRole('dialog', { name: 'Meet your care team on your phone' })
  await expect(reason).toBeVisible()
  await reason.getByRole('button', { name: 'OK, got it' }).click()
  await expect(page.getByRole('button', { name: 'I have an account' })).toBeVisible()
  await page.reload()
  await expect(page.getByRole('button', { name: 'I have an account' })).toBeVisible()
})

test('lets a therapist work in a browser that counts as secure', async ({ page }) => {
  await page.addInitScript('webDebug = true')
  await openWithSession(page, await newMember({ name: 'Ines', roles: ['PRACTITIONER'] }))
  await atHome(page, 'Ines')
})

test.describe('on an iPhone', () => {
  test.use({ platform: 'ios' })

  test('opens nothing of a protected account when its lock screen is gone, also offline', async ({
    page,
    phone,
  }) => {
    await openWithSession(page, await newMember({ phi: true }))
    await atHome(page)
    await phone.hasStored()
    await page.route(`${server}/**`, (route) => route.abort())
    await page.reload()
    await atHome(page)

    phone.hasLockScreen = false
    await page.reload()
    await expect(page.getByRole('dialog', { name: 'Your phone needs a screen lock' })).toBeVisible()
    await page.getByRole('button', { name: 'OK, got it' }).click()
    await expect(page.getByRole('button', { name: 'I have an account' })).toBeVisible()
    const records = [...phone.secrets.keys()].filter((key) => key.includes('tarnwick'))
    expect(records).toEqual([])
  })
})
