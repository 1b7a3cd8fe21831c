import { beforeEach, expect, it, vi } from 'vitest'
import { on } from '../../foundation/events.ts'
import { service } from '../../foundation/reactive.ts'
import { device } from '../../platform/device.ts'
import type { PlainKey } from '../../platform/plainKeys.ts'
import { plainStore } from '../../platform/plainStore.ts'
import { pushes, type PushListener } from '../../platform/pushes.ts'
import { newPhone, signIn, startApp, switchNetwork } from '../../testing/runningApp.ts'
import { GeneralService } from './generalService.ts'
import { PushService } from './pushService.ts'
import { StorageService } from './storageService.ts'

let phone: PushListener
let tokens = 0
/** What the server was sent, and what it answers. */
let sent: string[]
let status: number

beforeEach(async () => {
  newPhone()
  tokens = 0
  sent = []
  status = 204
  device.info = { platform: 'android', model: '', version: '16', uuid: '', capacitor: '' }
  Object.assign(pushes, {
    listen: (listener: PushListener) => (phone = listener),
    register: async () => {
      setTimeout(() => phone.registered(`token ${++tokens}`))
      return true
    },
    unregister: async () => {},
  })
  vi.stubGlobal('fetch', async (address: string, { body }: RequestInit) => {
    if (address.endsWith('/gcmToken')) sent.push(String(body))
    return new Response(null, { status })
  })
  await startApp()
  await switchNetwork(true)
})

const push = () => service(PushService)
const settled = () => new Promise((resolve) => setTimeout(resolve, 50))

it('tells the server once where pushes go, also when the phone had its token before the sign-in', async () => {
  expect(await push().registerNotifications()).toBe(true)
  await settled()
  expect(sent).toEqual([])
  await signIn()
  await push().registerDevice()
  await push().registerNotifications()
  await settled()
  expect(sent).toEqual(['token 1'])
  // Or else it may be written only on the next test's phone.
  await service(StorageService).getItemAsync('registeredPushToken')
})

it('sends the token that the phone tells after a sign-in, not the one that has waited for it', async () => {
  await service(StorageService).setItemAsync('notificationRegistrationId', 'old token')
  await signIn()
  push().listenForPushes()
  const registering = push().registerDevice()
  phone.registered('new token')
  await registering
  await settled()
  expect([...new Set(sent)]).toEqual(['new token'])
})

it('asks for another token when the server refuses one, but not without end', async () => {
  await signIn()
  status = 409
  await push().registerNotifications()
  await vi.waitUntil(() => sent.length === 4, 5000)
  await settled()
  expect(sent).toEqual(['token 1', 'token 2', 'token 3', 'token 4'])
})

it('gives a refused token up once, though two sides have sent it at the same time', async () => {
  await signIn()
  push().listenForPushes()
  const unregister = vi.spyOn(pushes, 'unregister')
  Object.assign(pushes, { register: async () => true })
  status = 409
  phone.registered('refused')
  await push().registerDevice()
  await settled()
  expect(sent).toEqual(['refused', 'refused'])
  expect(unregister).toHaveBeenCalledOnce()
})

it.each([
  [{ url: '/relax', event: 'webResume' }, { externalLoadURL: '/relax' }],
  [
    { function: 'goToCommunityById', functionParams: '711' },
    { externalCallFunction: 'goToCommunityById', externalCallFunctionParams: '711' },
  ],
  [{ event: 'a', eventData: '{"b":1,"id":"c"}' }, { externalLoadAction: '{"b":1,"id":"a"}' }],
  [{ event: 'a', eventData: 'no record' }, { externalLoadAction: '{"id":"a"}' }],
  [
    { JourneyModuleId: '12', JourneyModuleName: 'Sleep' },
    {
      externalLoadAction:
        '{"id":"showGroupSessionSignupModal","journeyModuleId":12,"journeyModuleName":"Sleep"}',
    },
  ],
  [{ refresh: 'true' }, {}],
])('a tapped push with %j leaves %j for the app to follow', (extras, parked) => {
  push().listenForPushes()
  phone.tapped({ extras })
  const keys = plainStore.keys().filter((key) => key.startsWith('external'))
  expect(Object.fromEntries(keys.map((key) => [key, plainStore.get(key as PlainKey)]))).toEqual(parked)
})

it('a push that arrives while the app is in use only tells, and says nothing once nobody is signed in', async () => {
  const toast = vi.spyOn(service(GeneralService), 'showMessage').mockReturnValue()
  const refresh = vi.fn()
  on('event:userContextRefreshRequest', refresh)
  push().listenForPushes()
  const arrival = { extras: { text: 'Ana has written', url: '/relax', refresh: 'true' } }
  phone.arrived(arrival)
  expect(toast).not.toHaveBeenCalled()
  await signIn()
  phone.arrived(arrival)
  expect(toast).toHaveBeenCalledWith('RECEIVED Ana has written')
  expect(refresh).toHaveBeenCalledOnce()
  expect(plainStore.get('externalLoadURL')).toBeUndefined()
})
