import { expect, test } from '@playwright/test'
import { newMember } from './support/server.ts'
import { atHome, openWithSession } from './support/session.ts'

test('signs a therapist out where no lock screen guards the phone, and says why', async ({ page }) => {
  await openWithSession(page, await newMember({ roles: ['PRACTITIONER'] }))
  const reason = page.getByRole('dialog', { name: 'Your phone needs a screen lock' })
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
