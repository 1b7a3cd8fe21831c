import { PreferencesService } from '../../clientservices/account/preferencesService.ts'
import { ProfileService } from '../../clientservices/account/profileService.ts'
import { UserNotificationService } from '../../clientservices/account/userNotificationService.ts'
import { DeviceSecurityService } from '../../clientservices/memberSession/deviceSecurityService.ts'
import { SignInService } from '../../clientservices/memberSession/signInService.ts'
import { UserContextService } from '../../clientservices/memberSession/userContextService.ts'
// @vitest-environment jsdom
import { beforeEach, expect, it, vi } from 'vitest'
import { AccountService } from '../../clientservices/account/accountService.ts'
import { passcodeLock } from '../../clientservices/account/modals.ts'
import { GeneralService } from '../../clientservices/core/generalService.ts'
import { OfflineQueue } from '../../clientservices/core/offlineQueue/offlineQueue.ts'
import { PushService } from '../../clientservices/core/pushService.ts'
import { TokenService } from '../../clientservices/core/tokenService.ts'
import { PasscodeLock } from '../../clientservices/memberSession/passcodeLock.ts'
import { OverlayService } from '../../clientservices/shell/overlayService.ts'
import { RouterService } from '../../clientservices/shell/routerService.ts'
import { broadcast, on, once } from '../../foundation/events.ts'
import { madeServices, service } from '../../foundation/reactive.ts'
import { OverlayStack } from '../../overlays/overlayStack.ts'
import type { ModalView } from '../../overlays/views.ts'
import { lifecycle } from '../../platform/lifecycle.ts'
import { plainStore } from '../../platform/plainStore.ts'
import { pushes, type PushListener } from '../../platform/pushes.ts'
import { followUserContext } from '../../start/afterUserContext.ts'
import { followPauses } from '../../start/pauseAndResume.ts'
import { newPhone, securely, startApp, switchNetwork } from '../../testing/runningApp.ts'
import type { PasscodeLockCtrl } from '../account/passcodeLockCtrl.ts'
import { AppCtrl } from './appCtrl.ts'
// Modals load when they open. Loaded here, they cost the tests no time, however busy the machine is.
import '../account/modals.ts'
import './modals.ts'

/** A member of whom every service has something to keep. */
const context = {
  accountUser: { userId: 7, user: { id: 7, name: 'my name', twoFactor: 'sms' } },
  userPreferences: [{ preference: 'last_nux_state', value: 'completed' }],
  activityContext: { dailyActivities: { 'my activity': [] } },
  splitTestContext: { splitTestGroups: { 'my experiment': 'a' } },
  userNotification: { postNotifications: { 'my notification': 1 } },
  userMessages: [],
  connectionContext: { practitioners: [], homeworkRequests: [{ id: 4, note: 'my homework' }] },
  consentContext: { consents: [{ userId: 7, consentType: 'my consent', consentGiven: true }] },
  pathContext: { paths: [], pathProgress: ['my progress'] },
  appointmentContext: { appointments: ['my appointment'] },
  assessmentContext: { requests: [{ requesterId: 0, note: 'my assessment' }] },
  circleOfSupportContext: { supporters: ['my supporter'] },
  calmingStrategiesContext: { reminders: ['my reminder'] },
  sleepRoutineContext: { routines: ['my routine'] },
  feedContext: { feedItems: ['my feed'] },
  habitContext: { habitValues: [{ id: 1, name: 'my habit', habitValues: [] }] },
  potentialHabits: [{ id: 2, name: 'my new habit' }],
  goalContext: {
    accountGoals: [{ id: 5, title: 'my goal' }],
    accountSubGoals: { today: [{ id: 6, title: 'my step' }] },
  },
  userGroupsContext: { userGroups: ['my group'], pendingInvites: [] },
  notificationContext: { notifications: ['my like'] },
  thoughtContext: { thoughts: [{ id: 8, title: 'my thought' }], totalThoughts: 1 },
  settings: { 'my setting': true },
  skillContext: { 'my level': 3 },
  featureContext: {},
}
const everything = JSON.stringify(context).match(/my [a-z ]+/g)!
const afterRestart = everything.filter(
  (word) => !/notification|consent|appointment|like|new habit/.test(word),
)

/** What the services of the running app hold of the member. */
function inMemory() {
  const found = new Set<string>()
  const seen = new Set<unknown>()
  const look = (value: unknown) => {
    if (typeof value === 'string' && value.startsWith('my ')) found.add(value)
    if (typeof value !== 'object' || value === null || seen.has(value)) return
    seen.add(value)
    const inside = value instanceof Map ? [...value] : Object.entries(value)
    inside.flat().forEach(look)
  }
  look(madeServices())
  return [...found].sort()
}

let resume: () => void
/** How often the app has asked for the user context. */
let fetches = 0
let answer: () => Promise<Response>

beforeEach(async () => {
  newPhone()
  fetches = 0
  answer = async () => Response.json(context)
  vi.stubGlobal('fetch', async (address: string, { body }: RequestInit) => {
    if (address.endsWith('/login')) return answerSignIn(String(body))
    if (!address.endsWith('/account/context')) return Response.json([])
    fetches++
    return answer()
  })
  Object.assign(lifecycle, { onResume: (listener: () => void) => (resume = listener) })
  await start()
  await switchNetwork(true)
})

function answerSignIn(sent: string) {
  return sent.includes('right')
    ? Response.json({}, { headers: { Session: 'token=of Kim' } })
    : new Response('', { status: 401 })
}

const until = (check: () => unknown) => vi.waitUntil(check, { timeout: 10_000, interval: 5 })

async function start() {
  await startApp()
  followUserContext()
  followPauses()
  return new AppCtrl()
}

async function signIn() {
  service(TokenService).update('secret')
  broadcast('event:userContextRefreshRequest')
  await until(() => service(UserContextService).retrievedUserContext)
}

it('holds what the server told, also after a start without a network, and nothing after a sign-out', async () => {
  await signIn()
  expect(inMemory()).toEqual([...everything].sort())

  const app = await start()
  expect(app.showsTabBar).toBe(true)
  expect(inMemory()).toEqual([...afterRestart].sort())

  plainStore.set('suggested_activities', 'my suggestion')
  broadcast('event:loginRequired')
  expect(app.showsTabBar).toBe(false)
  expect(inMemory()).toEqual([])
  await until(() => securely.size === 0)
  expect(plainStore.keys()).not.toContain('suggested_activities')
  expect(service(RouterService).current?.name).toBe('app.login')
})

it('lets nothing of a member into the session of the next one', async () => {
  await signIn()
  plainStore.set('env', 'DEV')
  plainStore.set('skipped_home', 'my evening')
  await service(SignInService)
    .login('kim@example.org', 'wrong')
    .catch(() => {})
  expect(inMemory()).toEqual([...everything].sort())

  await service(SignInService).login('kim@example.org', 'right')
  expect(inMemory()).toEqual([])
  expect(plainStore.keys().filter((key) => key !== 'lastLocale')).toEqual(['env'])
  await until(() => securely.get('token')?.includes('of Kim'))
  // What is left unsent waits to be claimed or dropped.
  expect([...securely.keys()].filter((key) => !key.startsWith('offline'))).toEqual(['token'])
})

it('keeps the newest user context, whichever comes last, under what was changed meanwhile', async () => {
  await signIn()
  const account = service(AccountService)
  const preferences = service(PreferencesService)
  const replies: ((name: string) => Promise<unknown>)[] = []
  answer = () =>
    new Promise((resolve) => {
      replies.push((name) => {
        const user = { ...context.accountUser.user, name, publicName: 'old' }
        resolve(Response.json({ ...context, accountUser: { userId: 7, user } }))
        return new Promise((done) => setTimeout(done, 20))
      })
    })
  const ask = () => broadcast('event:userContextRefreshRequest')
  ask()
  await preferences.setUserPreference('tools', 'hope')
  service(ProfileService).updateLocalPublicNickname('new')
  ask()
  ask()
  await until(() => replies.length === 3)

  await replies[0]!('from the first')
  expect(account.getAccountUser().user).toMatchObject({ name: 'from the first', publicName: 'new' })
  expect(preferences.getUserPreference('tools')).toBe('hope')

  await replies[2]!('from the third')
  await replies[1]!('from the second')
  expect(account.getAccountUser().user).toMatchObject({ name: 'from the third', publicName: 'old' })
  expect(preferences.getUserPreference('tools')).toBeUndefined()
})

it('asks again for a user context that did not come: after half a minute, and with the network', async () => {
  service(TokenService).update('secret')
  answer = async () => new Response('', { status: 500 })
  vi.useFakeTimers()
  broadcast('event:userContextRefreshRequest')
  await vi.advanceTimersByTimeAsync(29_000)
  expect(fetches).toBe(1)
  await vi.advanceTimersByTimeAsync(1000)
  expect(fetches).toBe(2)
  answer = async () => Response.json(context)
  await switchNetwork(false)
  await switchNetwork(true)
  await vi.advanceTimersByTimeAsync(60_000)
  expect(fetches).toBe(3)
  expect(service(AccountService).isLoggedIn()).toBe(true)
  vi.useRealTimers()
})

it.each([null, 7, 'my secret', [], { a: 7 }])(
  'signs in whatever else the server sends: %j',
  async (fault) => {
    const told = vi.spyOn(console, 'error').mockImplementation(() => {})
    const parts = Object.keys(context).filter((part) => part !== 'accountUser')
    answer = async () =>
      Response.json({ ...context, ...Object.fromEntries(parts.map((part) => [part, fault])) })
    await signIn()
    expect(service(AccountService).isLoggedIn()).toBe(true)
    expect(JSON.stringify(told.mock.calls.map((call) => call.map(String)))).not.toContain('my secret')
    answer = async () => Response.json(context)
    broadcast('event:userContextRefreshRequest')
    await until(() => inMemory().length === everything.length)
    told.mockRestore()
  },
)

it('lets pushes reach whoever signs in after a sign-up', async () => {
  const register = vi.fn(async () => true)
  Object.assign(pushes, { register, listen() {} })
  const userPreferences = [{ preference: 'notification_timing', value: 'random' }]
  answer = async () => Response.json({ ...context, userPreferences })
  service(TokenService).update('of the new member')
  broadcast('event:userContextInitialized', { creatingAccount: true })
  broadcast('event:loginRequired')
  await signIn()
  await until(() => register.mock.calls.length)
})

it('drops a user context that arrives after the sign-out', async () => {
  service(TokenService).update('secret')
  const failed = vi.fn()
  on('event:userContextInitFailed', failed)
  let arrive!: () => void
  answer = () => new Promise((resolve) => (arrive = () => resolve(Response.json(context))))
  broadcast('event:userContextRefreshRequest')
  await until(() => arrive)
  broadcast('event:loginRequired')
  arrive()
  await new Promise((resolve) => setTimeout(resolve, 10))
  expect(inMemory()).toEqual([])
  expect(failed).not.toHaveBeenCalled()
})

it('keeps a member signed in whose new sign-in is refused', async () => {
  await signIn()
  broadcast('event:loginRequired', { attemptedLogin: true })
  expect(service(AccountService).isLoggedIn()).toBe(true)
})

it('does not disturb somebody who is signing in when an older session ends once more', async () => {
  void service(OverlayService).popup.confirm({ template: 'Is this your address?' })
  broadcast('event:loginRequired')
  expect(service(OverlayStack).overlays).toHaveLength(1)
})

it('keeps what it knows when something else than the server answers', async () => {
  await signIn()
  answer = async () => Response.json({})
  const failed = vi.fn()
  on('event:userContextInitFailed', failed)
  broadcast('event:userContextRefreshRequest')
  await until(() => failed.mock.calls.length)
  expect(inMemory()).toEqual([...everything].sort())
})

it('fetches on the way back into the app, but not before the changes made offline are sent', async () => {
  await signIn()
  let deliver = () => {}
  const rules = {
    key: 'offlineHabitData',
    about: String,
    send: () => new Promise<void>((resolve) => (deliver = resolve)),
    refused: 'keep',
  } as const
  void new OfflineQueue<string>(rules).add('calm')
  fetches = 0
  resume()
  await new Promise((resolve) => setTimeout(resolve, 150))
  expect(fetches).toBe(0)
  deliver()
  await until(() => fetches === 1)

  // In a new run the changes wait for a user context themselves.
  await start()
  void new OfflineQueue<string>(rules).add('calm')
  resume()
  await until(() => fetches === 2)
})

it('fetches once a phone that wakes without a network has one, whether it notices before or after it asks', async () => {
  // The page would say otherwise.
  vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(false)
  await signIn()
  fetches = 0
  await switchNetwork(false)
  resume()
  await new Promise((resolve) => setTimeout(resolve, 150))
  expect(fetches).toBe(0)
  answer = () => Promise.reject(new TypeError('Not reachable'))
  await switchNetwork(true)
  await until(() => fetches === 1)
  await switchNetwork(false)
  answer = async () => Response.json(context)
  const arrival = new Promise<void>((arrive) => once('event:userContextInitialized', arrive))
  await switchNetwork(true)
  await arrival
  await switchNetwork(false)
  await switchNetwork(true)
  expect(fetches).toBe(2)
})

const toast = () => document.querySelector('.toast')?.textContent

it('lets notices wait until the passcode lock is open', async () => {
  const { modal } = service(OverlayService)
  await signIn()
  await service(DeviceSecurityService).setPasscode('0123')
  const user = { ...context.accountUser.user, passcode: '0123' }
  const userNotification = { systemNotification: { id: 12, htmlHeading: '', htmlBody: '' } }
  answer = async () => Response.json({ ...context, accountUser: { userId: 7, user }, userNotification })
  service(GeneralService).showToast('Your goal: Worry less')
  resume()
  await until(() => service(UserNotificationService).getSystemNotification() && modal.byId('PasscodeModal'))
  service(GeneralService).showToast('Not saved: Worry less')
  expect([modal.byId('SystemAlertModal'), toast()]).toEqual([undefined, undefined])

  const { vm } = service(OverlayStack).overlays.at(-1)!.view as ModalView
  for (const digit of [0, 1, 2, 3]) void (vm as PasscodeLockCtrl).addPasscodeEntry(digit)
  await until(() => modal.byId('SystemAlertModal'))
  expect(toast()).toBe('Not saved: Worry less')
})

it('locks a passcode that has just arrived, and ends the session where no lock can be shown', async () => {
  const { modal } = service(OverlayService)
  answer = async () => {
    const user = { ...context.accountUser.user, passcode: '0123' }
    return Response.json({ ...context, accountUser: { userId: 7, user } })
  }
  await signIn()
  await service(PasscodeLock).showPasscodeModal()
  expect(modal.byId('PasscodeModal')).toBeDefined()
  await modal.closeAll()

  vi.spyOn(passcodeLock, 'show').mockRejectedValueOnce(new Error('Its piece does not load'))
  await service(PasscodeLock).showPasscodeModal()
  expect(service(TokenService).hasToken()).toBe(false)
})

it('locks the app when the last run ended before it knew of the passcode', async () => {
  const { modal } = service(OverlayService)
  const user = { ...context.accountUser.user, passcode: '0123' }
  answer = async () => Response.json({ ...context, accountUser: { userId: 7, user } })
  service(TokenService).update('secret')
  await service(PasscodeLock).showPasscodeModal()
  broadcast('event:userContextRefreshRequest')
  await until(() => modal.byId('PasscodeModal'))
})

it('still tells of a push when a link has changed the screen, unlike what belonged to the last one', async () => {
  let phone!: PushListener
  Object.assign(pushes, { listen: (listener: PushListener) => (phone = listener) })
  service(PushService).listenForPushes()
  await signIn()
  phone.arrived({ message: 'Ana has written', extras: {} })
  await service(RouterService).go('app.account')
  expect(toast()).toContain('Ana has written')
  service(GeneralService).showToast('Saved')
  await service(RouterService).go('app.languages')
  expect(toast()).toBeUndefined()
})

it.each([
  ['homeContent', 'app.home'],
  ['toolContent', 'app.tools'],
] as const)('stays on a tab that is tapped again while another one opens: %s', async (view, name) => {
  const app = await start()
  await signIn()
  const router = service(RouterService)
  await router.go(name)
  app.openTab('progressContent')
  app.openTab(view)
  await router.settled
  await new Promise((resolve) => setTimeout(resolve, 20))
  expect(router.current?.name).toBe(name)
})

it('opens the lock by itself when the passcode was taken away on another phone', async () => {
  const { modal } = service(OverlayService)
  await signIn()
  await service(DeviceSecurityService).setPasscode('0123')
  resume()
  await until(() => modal.byId('PasscodeModal'))
  await until(() => !modal.byId('PasscodeModal'))
})
