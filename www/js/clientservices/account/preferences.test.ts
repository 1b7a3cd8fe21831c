/*
 * Checks that changes of preferences reach the server in order when a request fails or the app
 * closes midway. A stubbed fetch plays the server: it takes one entry from `faults` per preference
 * request, and records what it accepts in `taken` and `saved`. The test signs in, makes four
 * changes, lets the fault strike, restarts the app if it was closed, and goes offline and online
 * again. The user context handed out is built from `saved`, so it shows what the server holds at
 * that moment.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import { broadcast, forgetListeners, on } from '../../foundation/events.ts'
import { forgetServices, service } from '../../foundation/reactive.ts'
import { network } from '../../platform/network.ts'
import { plainStore } from '../../platform/plainStore.ts'
import { toasts } from '../../platform/toasts.ts'
import { AccountService } from '../accountService.ts'
import { Environment } from '../environmentService.ts'
import { StorageService } from '../storageService.ts'
import { TokenService } from '../tokenService.ts'
import type { AccountUser, User } from './accountUser.ts'
import type { Preference } from './userContext.ts'

const accountUser: AccountUser = { userId: 1001, user: { id: 1001, twoFactor: 'sms' } as User }

/** What the server has taken, in its order, and what it does with the next requests. */
let taken: Preference[]
let saved: Record<string, unknown>
let faults: (Fault | undefined)[]
let isOnline: boolean

/**
 * The `lost` and `closed after` kinds differ in what the app learns: a lost reply rejects, a
 * closed app never hears anything. With `reply lost` and `closed after` the server has the change
 * although the app cannot know it.
 */
type Fault = 'request lost' | 'reply lost' | 'server error' | 'closed before' | 'closed after' | 'refused'

beforeEach(() => {
  plainStore.clear()
  taken = []
  saved = {}
  faults = []
  isOnline = true
  Object.assign(network, { connectionType: () => Promise.resolve(isOnline ? 'wifi' : 'none') })
  vi.stubGlobal('fetch', async (address: string, init: RequestInit) => {
    // Thrown before `faults` is touched, so a try without a network does not use up a planned
    // fault.
    if (!isOnline) throw new TypeError('No network')
    // The pattern fits `preference`, `preferences` and `clearPreference` alike. Other requests get
    // an empty answer and leave the faults alone.
    if (!/reference/i.test(address)) return Response.json({})
    const fault = faults.shift()
    const isTaken = fault === undefined || fault === 'reply lost' || fault === 'closed after'
    if (isTaken) take(address, JSON.parse(init.body as string) as Preference)
    if (fault === 'request lost' || fault === 'reply lost') throw new TypeError('No answer')
    // A promise that never settles holds the request open, as for an app that is gone before the
    // answer.
    if (fault === 'closed before' || fault === 'closed after') await new Promise(() => {})
    return new Response('', { status: fault === 'server error' ? 500 : fault === 'refused' ? 400 : 200 })
  })
})

function take(address: string, body: Preference | Preference[]) {
  // A batch arrives as an array and a single change as an object; flattening lets one loop serve
  // both.
  for (const change of [body].flat()) {
    taken.push(change)
    if (address.endsWith('/clearPreference')) delete saved[change.preference]
    else saved[change.preference] = change.value
  }
}

/** As the shell does it, up to the first user context. */
async function startApp() {
  // Services and listeners live in memory and go with the old app. The plain store is left as it
  // is, since a restart has to find the waiting changes again.
  forgetServices()
  forgetListeners()
  const storage = service(StorageService)
  await storage.initialize()
  storage.trackInit()
  await Promise.all([service(TokenService).initFromLocalStorage(), service(AccountService).initFromLocalStorage()])
  storage.stopTracking()
  on('event:userContextRefreshRequest', handOutContext)
  await vi.waitUntil(() => storage.isInitComplete())
  return service(AccountService)
}

function handOutContext() {
  const account = service(AccountService)
  void account.setAccountUser(accountUser)
  account.setUserPreferences(Object.entries(saved).map(([preference, value]) => ({ preference, value }) as Preference))
  broadcast('event:userContextInitialized', { creatingAccount: false })
}

async function signIn() {
  const account = await startApp()
  // Needed before any change is made, because setUserPreference saves nothing for a member who is
  // not logged in.
  service(TokenService).update('secret')
  handOutContext()
  return account
}

async function switchNetwork(on: boolean) {
  isOnline = on
  await service(Environment).checkOnlineStatus()
}

/**
 * Looks the service up on each poll, so after a restart it watches the new queue.
 */
const isSent = () => vi.waitUntil(() => service(AccountService).offlinePreferences.length === 0)

const faultsToSurvive = ['request lost', 'reply lost', 'server error', 'closed before', 'closed after'] as const
/**
 * Five faults at four positions give 20 cases. `refused` is left out, since a refused change is
 * dropped and not sent again.
 */
const everyPoint = faultsToSurvive.flatMap((fault) => [0, 1, 2, 3].map((at) => [fault, at] as const))

it.each(everyPoint)('brings every change to the server in order: %s at change %i', async (fault, at) => {
  let account = await signIn()
  // For a fault at change 2 this gives two undefined entries and then the fault, so two changes
  // pass first.
  faults = Array.from({ length: at + 1 }, (_, index) => (index === at ? fault : undefined))

  account.setUserPreference('tools', 'goals')
  account.setUserPreference('tools', 'goals,hope')
  account.setUserPreference('disable_streak', true)
  account.setUserPreference('tools', 'hope')
  // Waits until the faulty request has begun; going offline earlier could keep the fault from
  // striking at all.
  await vi.waitUntil(() => faults.length === 0)
  await switchNetwork(false)
  if (fault.startsWith('closed')) account = await startApp()
  await switchNetwork(true)
  await isSent()

  const values = taken.map(({ value }) => value)
  // A change whose reply got lost comes twice, and nothing in between.
  expect(values.filter((value, index) => value !== values[index - 1])).toEqual(['goals', 'goals,hope', 'true', 'hope'])
  expect(saved).toEqual({ tools: 'hope', disable_streak: 'true' })
  expect(account.userPreferences).toEqual(saved)
})
