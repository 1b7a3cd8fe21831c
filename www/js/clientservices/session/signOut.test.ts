import { beforeEach, expect, it, vi } from 'vitest'
import { broadcast } from '../../foundation/events.ts'
import { pushes } from '../../platform/pushes.ts'
import { newPhone, signIn, startApp, switchNetwork } from '../../testing/runningApp.ts'
import { followSignOuts, signOut } from './signOut.ts'

const unregister = vi.fn(async () => {})
const removeDelivered = vi.fn()
let isReached: boolean

beforeEach(async () => {
  Object.assign(pushes, { unregister, removeDelivered })
  vi.clearAllMocks()
  vi.stubGlobal('fetch', async () => {
    if (!isReached) throw new TypeError('No network')
    return new Response('')
  })
  newPhone()
  await startApp()
  followSignOuts()
  isReached = true
  await switchNetwork(true)
  await signIn()
})

const ways = [
  ['the member wants it', () => void signOut('account')],
  ['the phone is too insecure', () => broadcast('event:loginRequired')],
] as const

it.each(ways)('pushes end with a sign-out that the server has not heard of: %s', async (_, signOutNow) => {
  isReached = false
  await switchNetwork(false)
  signOutNow()
  expect(removeDelivered).toHaveBeenCalledOnce()
  await new Promise((resolve) => setTimeout(resolve, 20))
  expect(unregister).not.toHaveBeenCalled()
  isReached = true
  await switchNetwork(true)
  await vi.waitUntil(() => unregister.mock.calls.length === 1)
})

it.each(ways)('whoever has signed in by then gets theirs: %s', async (_, signOutNow) => {
  isReached = false
  await switchNetwork(false)
  signOutNow()
  await signIn({ id: 1002 })
  isReached = true
  await switchNetwork(true)
  await new Promise((resolve) => setTimeout(resolve, 20))
  expect(unregister).not.toHaveBeenCalled()
})
