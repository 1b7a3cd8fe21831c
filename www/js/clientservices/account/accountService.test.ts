import { beforeEach, expect, it, vi } from 'vitest'
import { on } from '../../foundation/events.ts'
import { service } from '../../foundation/reactive.ts'
import { lockScreen } from '../../platform/lockScreen.ts'
import { plainStore } from '../../platform/plainStore.ts'
import { webAnalytics, type WebAnalytics } from '../../platform/webAnalytics.ts'
import { newPhone, securely, signIn, startApp, switchNetwork } from '../../testing/runningApp.ts'
import { AnalyticsService } from '../core/analyticsService.ts'
import { TokenService } from '../core/tokenService.ts'
import { DeviceSecurityService } from '../memberSession/deviceSecurityService.ts'
import { forgetMember } from '../memberSession/forgetMember.ts'
import { OverlayService } from '../shell/overlayService.ts'
import { AccountService } from './accountService.ts'
import type { User } from './accountUser.ts'
import { getAvatarCharacter } from './avatars.ts'
import { LocaleService } from './localeService.ts'
import { PreferencesService } from './preferencesService.ts'
import { ProfileService } from './profileService.ts'

const server = vi.fn<(address: string, init: RequestInit) => Promise<Response>>()

beforeEach(async () => {
  newPhone()
  vi.unstubAllGlobals()
  server.mockReset().mockImplementation(() => Promise.resolve(Response.json({})))
  vi.stubGlobal('fetch', server)
  await startApp()
  await switchNetwork(true)
})

const account = () => service(AccountService)
const preferences = () => service(PreferencesService)
const profile = () => service(ProfileService)
const security = () => service(DeviceSecurityService)
const locale = () => service(LocaleService)
const phone = () => JSON.stringify([...securely])

it('forgets a member who signs out, also what was still on its way', async () => {
  plainStore.set('env', 'DEV')
  plainStore.set('skipped_home', '1')
  await signIn({ name: 'Robin', email: 'robin@example.org' })
  let reply!: (response: Response) => void
  server.mockImplementationOnce(() => new Promise((resolve) => (reply = resolve)))
  preferences().setUserPreference('tools', 'goals')
  preferences().setUserPreference('disable_streak', true)
  await vi.waitUntil(() => server.mock.lastCall)

  await forgetMember('all')
  reply(Response.json({}))
  await signIn({ id: 1002, name: 'Kim' })
  await preferences().setUserPreference('bg_audio_src', 'rain')

  expect(preferences().userPreferences).toEqual({ bg_audio_src: 'rain' })
  expect(phone()).not.toMatch(/Robin|robin|goals|streak/)
  expect(plainStore.keys()).toEqual(['env'])
  const paths = server.mock.calls.map(([address]) => address.split('/').at(-1))
  expect(paths).toEqual(['preference', 'preference'])
})

it('says nothing over the sign-in screen when a request finds the session over', async () => {
  await signIn()
  on('event:loginRequired', () => service(TokenService).clear())
  const told = vi.spyOn(service(OverlayService), 'showAlert').mockResolvedValue(undefined)
  server.mockResolvedValueOnce(new Response('', { status: 401 }))
  await expect(profile().resendValidationEmail()).rejects.toThrow('401')
  expect(told).not.toHaveBeenCalled()
  await signIn()
  await expect(profile().resendValidationEmail()).resolves.toBeUndefined()
  expect(told).toHaveBeenCalledTimes(1)
})

it('knows the passcode without keeping it', async () => {
  await signIn({ passcode: '0123' })
  await vi.waitUntil(() => security().hasPasscode())
  await startApp()
  expect(phone() + JSON.stringify(account().accountUser)).not.toContain('0123')
  expect(await security().isPasscode('0123')).toBe(true)
  expect(await security().isPasscode('123')).toBe(false)

  // While the digest of the same code is made anew, the app stays locked.
  void signIn({ passcode: '0123' })
  expect(security().hasPasscode()).toBe(true)
  // A code that is cleared in that moment does not come back.
  await security().clearPasscode()
  await new Promise((resolve) => setTimeout(resolve, 100))
  expect(security().hasPasscode()).toBe(false)
})

it('gives a passcode back its zeros where the server has made a number of it', async () => {
  await signIn({ passcode: 12 as unknown as string })
  await security().passcodeKept
  expect(await security().isPasscode('0012')).toBe(true)
})

const ada = { avatar: 'a', passcode: '0123' }
const held = ({ avatar, passcode }: Partial<User> = {}) => ({ avatar, hasPasscode: !!passcode })

it.each([
  ['a new picture', () => profile().setAvatar('b'), { avatar: 'b' }],
  ['the end of a passcode', () => security().clearPasscode(), { hasPasscode: false }],
])(
  'takes %s over though a reply gets lost, and asks what holds where none comes',
  async (_, change, changed) => {
    await signIn(ada)
    await security().passcodeKept
    const before = held(account().accountUser.user)
    const refresh = vi.fn()
    on('event:userContextRefreshRequest', refresh)
    const lost = () => Promise.resolve(Response.error())
    server.mockImplementationOnce(lost).mockImplementationOnce(lost)
    await expect(change()).rejects.toThrow()
    expect(held(account().accountUser.user)).toEqual(before)
    expect(refresh).toHaveBeenCalledOnce()
    server.mockImplementationOnce(lost)
    await change()
    expect(held(account().accountUser.user)).toEqual({ ...before, ...changed })
  },
)

const reachEve = {
  email: () => profile().setEmailAddress('eve@example.org'),
  phone: () => profile().setPhoneNumber('+12025550144'),
}
const eve = { email: 'eve@example.org', phone: '+12025550144' }

it.each([
  ['email', 'reply', ['email', 'context']],
  ['phone', 'reply', ['phone', 'context']],
  ['email', 'request', ['email', 'context', 'email']],
  ['phone', 'request', ['phone', 'context', 'phone']],
] as const)('has one message sent to a new %s though the %s gets lost', async (field, lost, requests) => {
  const before = { email: 'ada@example.org', phone: '+12025550143' }
  await signIn(before)
  const user = { ...before, ...(lost === 'reply' && { [field]: eve[field] }) }
  server.mockResolvedValueOnce(Response.error())
  server.mockResolvedValueOnce(Response.json({ accountUser: { user } }))
  await reachEve[field]()
  expect(server.mock.calls.map(([address]) => address.split('/').at(-1))).toEqual(requests)
  expect(account().accountUser.user?.[field]).toBe(eve[field])
})

const secure = () => Promise.resolve(true)
const insecure = () => Promise.resolve(false)
const broken = () => Promise.reject(new Error('broken'))

it.each([
  ['a member on an open phone', {}, insecure, true, true],
  ['a coach on an open phone', { roles: ['COACH'] }, insecure, true, true],
  ['health information on a locked phone', { phi: true }, secure, true, false],
  ['health information on an open phone', { phi: true }, insecure, false, false],
  ['a practitioner on a phone that cannot tell', { roles: ['PRACTITIONER'] }, broken, false, false],
] as [string, Partial<User>, typeof secure, boolean, boolean][])('protects %s', async (...situation) => {
  const [, user, isSecure, mayStay, isCounted] = situation
  Object.assign(lockScreen, { isSecure })
  const counted = vi.fn()
  webAnalytics.client = { start: () => {}, showPage: counted } as Partial<WebAnalytics> as WebAnalytics
  service(AnalyticsService).initialize('code', '1', '/start', 'key')
  counted.mockClear()
  let isOver = false
  on('event:loginRequired', () => (isOver = true))

  expect(await signIn(user)).toBe(mayStay)
  service(AnalyticsService).pageTrack('/home')
  expect(isOver).toBe(!mayStay)
  expect(counted).toHaveBeenCalledTimes(isCounted ? 1 : 0)
  if (!mayStay) await vi.waitFor(() => expect(phone()).not.toContain('1001'))
})

it.each([
  ['pt-BR', 'pt_br', 'pt_BR'],
  ['PT-pt', 'pt', 'PT'],
  ['en-AU', 'en_us', 'EN'],
  ['en_GB', 'en_gb', 'EN'],
  ['es-MX', 'es', 'ES'],
  ['de', 'en_us', 'EN'],
  ['', 'en_us', 'EN'],
])('finds the language for "%s"', async (wanted, nearest, upperCase) => {
  vi.stubGlobal('document', { body: { classList: { add() {}, remove() {} } }, documentElement: {} })
  await locale().updateLocale(wanted)
  expect(locale().getLocale()).toBe(nearest)
  expect(locale().getUpperCaseLocale()).toBe(upperCase)
})

it.each([
  ['', 27, false, 'b'],
  ['q', 27, false, 'q'],
  ['q', 27, true, 'hollbrin'],
  ['', 0, false, ''],
])('shows the avatar of "%s", member %i', (avatar, id, hollbrin, expected) => {
  expect(getAvatarCharacter(avatar, id, hollbrin)).toBe(expected)
})

it('starts with what it can read', async () => {
  await signIn({}, [{ preference: 'tools', value: 'hope' }])
  await vi.waitUntil(() => securely.has('userPreferences'))
  securely.set('accountUser', '{"user":')
  await startApp()
  expect(account().isLoggedIn()).toBe(false)
  expect(preferences().getUserPreference('tools')).toBe('hope')
})
