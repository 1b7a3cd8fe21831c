import { beforeEach, expect, it, vi } from 'vitest'
import { privacyScreen } from '../../platform/privacyScreen.ts'
import { newPhone, signIn, startApp } from '../../testing/runningApp.ts'
import { coverInAppSwitcher } from './coverInAppSwitcher.ts'
import { forgetMember } from './forgetMember.ts'

beforeEach(() => {
  newPhone()
  vi.stubGlobal('fetch', async () => Response.json({}))
})

it('covers the app among the open ones while a passcode or the account guards it', async () => {
  let isCovered: boolean | undefined
  Object.assign(privacyScreen, { set: (value: boolean) => (isCovered = value) })
  await startApp()
  coverInAppSwitcher()
  expect(isCovered).toBe(false)

  await signIn({ passcode: '0123' })
  await vi.waitUntil(() => isCovered)
  await forgetMember('all')
  await vi.waitUntil(() => !isCovered)
  await signIn({ phi: true })
  await vi.waitUntil(() => isCovered)
  await signIn({ phi: false })
  await vi.waitUntil(() => !isCovered)
})
