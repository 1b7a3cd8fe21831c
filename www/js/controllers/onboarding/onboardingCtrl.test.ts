import { beforeEach, expect, it, vi } from 'vitest'
import { nextTick } from 'vue'
import english from '../../../i18n/en.json'
import { AccountService } from '../../clientservices/account/accountService.ts'
import type { AccountUser } from '../../clientservices/account/accountUser.ts'
import { PreferencesService } from '../../clientservices/account/preferencesService.ts'
import { AccessibilityService } from '../../clientservices/core/accessibilityService.ts'
import { followSignIns } from '../../clientservices/memberSession/beginSession.ts'
import { SignInService } from '../../clientservices/memberSession/signInService.ts'
import { OverlayService } from '../../clientservices/shell/overlayService.ts'
import { RouterService } from '../../clientservices/shell/routerService.ts'
import { on } from '../../foundation/events.ts'
import { service } from '../../foundation/reactive.ts'
import { dateTimePicker } from '../../platform/dateTimePicker.ts'
import { plainStore } from '../../platform/plainStore.ts'
import { newPhone, securely, signIn, startApp, switchNetwork } from '../../testing/runningApp.ts'
import { setTexts, t, type TextKey } from '../../texts.ts'
// Read ahead, as the app does: the first read takes its time.
import '../account/modals.ts'
import { OnboardingCtrl } from './onboardingCtrl.ts'

/** What the server gets, by the last word of the address, and what it answers. */
let sent: [call: string, body: unknown][]
const answers = new Map<string, () => Response | Promise<Response>>()
const calls = () => sent.map(([call]) => call)

beforeEach(async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'], shouldAdvanceTime: true })
  newPhone()
  setTexts(english)
  sent = []
  answers.clear()
  answers.set('createV2', () =>
    Response.json(
      { accountUser: { userId: 7, user: { id: 7, twoFactor: 'email' } }, userPreferences: [] },
      { headers: { Session: 'token=new' } },
    ),
  )
  vi.stubGlobal('fetch', async (address: string, { body }: RequestInit) => {
    const call = address.split('/').at(-1)!.replace(/\?.*/, '')
    sent.push([call, typeof body === 'string' ? JSON.parse(body) : undefined])
    return answers.get(call)?.() ?? Response.json({})
  })
  await startApp()
  await switchNetwork(true)
  return () => vi.useRealTimers()
})

async function begin() {
  await service(RouterService).go('app.onboarding')
  const onboarding = new OnboardingCtrl(service(RouterService).current!)
  onboarding.entered()
  return onboarding
}

/** At the form of the sign-up, with everything answered and filled in. */
async function readyToSignUp() {
  const onboarding = await begin()
  onboarding.setTheme(onboarding.featuredVideos[0]!)
  for (const goal of ['hope', 'mood', 'gad', 'health', 'mood', 'social'] as const) onboarding.setGoal(goal)
  onboarding.setNotificationTiming('after7')
  onboarding.setTherapistValue(false)
  Object.assign(onboarding.contact, { state: 'OR', phoneNumber: '(202) 555-0147' })
  while (onboarding.introStep < 10) void onboarding.advanceStep()
  void onboarding.advanceStep()
  Object.assign(onboarding.signUpData, { name: 'Joan', email: 'joan@example.org', agreed: true })
  onboarding.form.new_password = 'Quiet-River-7'
  return onboarding
}

it('lets words pass by themselves, and moves one step after a pause', async () => {
  const onboarding = await begin()
  await vi.advanceTimersByTimeAsync(6400)
  expect(onboarding.introStep).toBe(1)
  onboarding.pauseSlide()
  await vi.advanceTimersByTimeAsync(60_000)
  expect(onboarding.introStep).toBe(1)
  void onboarding.advanceStep()
  expect([onboarding.introStep, onboarding.slidePaused]).toEqual([2, false])

  onboarding.setTheme(onboarding.featuredVideos[1]!)
  void onboarding.advanceStep()
  await vi.advanceTimersByTimeAsync(3000)
  onboarding.pauseSlide()
  void onboarding.advanceStep()
  await vi.advanceTimersByTimeAsync(60_000)
  expect(onboarding.introStep).toBe(4)
})

it('waits for members with a screen reader', async () => {
  service(AccessibilityService).usingScreenReader = true
  const onboarding = await begin()
  await vi.advanceTimersByTimeAsync(60_000)
  expect(onboarding.introStep).toBe(1)
})

it.each<[string, string, TextKey]>([
  ['00:00', '12:00 AM', 'MORNING'],
  ['11:59', '11:59 AM', 'MORNING'],
  ['12:00', '12:00 PM', 'AFTERNOON'],
  ['16:59', '4:59 PM', 'AFTERNOON'],
  ['17:00', '5:00 PM', 'EVENING'],
])('sums up a check-in at %s', async (time, shown, partOfDay) => {
  const [hours, minutes] = time.split(':').map(Number)
  vi.spyOn(dateTimePicker, 'pick').mockResolvedValue(new Date(2027, 0, 1, hours, minutes))
  const onboarding = await begin()
  expect(onboarding.getCheckinTime()).toBe(t('NUX_BROWSER_CHECKIN'))
  Object.assign(onboarding, { canRemind: true })
  await onboarding.selectCustomNotificationTiming()
  expect(onboarding.onboardingOptions.notification_timing).toBe(time)
  expect(onboarding.getCheckinTime()).toBe(`${t('NUX_TIME_CHECKIN').replace('XXXX', shown)} ${t(partOfDay)}.`)
  onboarding.setNotificationTiming('random')
  expect([onboarding.customTimeText, onboarding.getCheckinTime()]).toEqual([
    undefined,
    t('NUX_DAILY_CHECKIN'),
  ])
})

it.each<[AccountUser['account'], string | undefined, string]>([
  [{ id: 1, phone: '+12025550147', location: { country: 'United States', state: 'WA' } }, 'WA', '2025550147'],
  [{ id: 1, phone: '+61 2 5550 1234', location: { country: 'Australia', state: 'WA' } }, undefined, ''],
])('does not ask again for what it knows: %o', async (account, state, phoneNumber) => {
  await signIn()
  service(AccountService).accountUser.account = account
  expect((await begin()).contact).toEqual({ country: 'United States', state, phoneNumber })
})

it('saves every answer for the new account, whatever the server does with them, and leads to Home', async () => {
  followSignIns()
  plainStore.set('env', 'STAGING')
  plainStore.set('last_me_state', 'here')
  answers.set('setGoals', () => Response.json({}, { status: 500 }))
  const prompted = vi.fn()
  on('event:accountSMSPrompt', prompted)
  const onboarding = await readyToSignUp()
  await onboarding.createUser()

  expect(service(OverlayService).getModalById('CustomizingCompleteModal')).toBeDefined()
  expect(sent.find(([call]) => call === 'setGoals')![1]).toMatchObject({ goals: ['hope', 'gad', 'social'] })
  expect(sent.find(([call]) => call === 'preferences')![1]).toEqual([
    { preference: 'background_video', value: 'waves' },
    { preference: 'notification_timing', value: 'after7' },
    { preference: 'last_nux_state', value: 'completed' },
  ])
  expect(JSON.parse(securely.get('offlineOnboarding')!)).toEqual([
    { goals: ['hope', 'gad', 'social'] },
    { country: 'United States', state: 'OR' },
  ])
  expect([plainStore.get('env'), plainStore.get('last_me_state')]).toEqual(['STAGING', undefined])
  expect(service(SignInService).onboardingPhoneNumber).toBe('+12025550147')

  expect(prompted).not.toHaveBeenCalled()
  await vi.advanceTimersByTimeAsync(3500)
  expect(prompted).toHaveBeenCalledOnce()
  await vi.waitFor(() => expect(service(RouterService).current?.name).toBe('app.home'))
})

it.each<[string, () => Response | Promise<Response>]>([
  ['the app ended just when the account was made', () => new Promise(() => {})],
  ['the account is there from a try that got no answer', () => Response.json({}, { status: 409 })],
])('goes on with the answers when %s', async (_, answer) => {
  answers.set('createV2', answer)
  const first = await readyToSignUp()
  void first.createUser()
  await vi.waitFor(() => expect(calls()).toContain('createV2'))
  first.end()

  await startApp()
  await switchNetwork(true)
  const prompted = vi.fn()
  on('event:accountSMSPrompt', prompted)
  const onboarding = await begin()
  // The first question comes before the member's data.
  await vi.advanceTimersByTimeAsync(6500)
  expect(onboarding.questionNumber).toBe(1)
  await signIn({ email: 'Joan@example.org', twoFactor: 'sms' })
  await vi.waitFor(() =>
    expect(service(OverlayService).getModalById('CustomizingCompleteModal')).toBeDefined(),
  )
  expect(sent.find(([call]) => call === 'setGoals')![1]).toMatchObject({ goals: ['hope', 'gad', 'social'] })
  expect(onboarding.contact).toMatchObject({ state: 'OR', phoneNumber: '(202) 555-0147' })
  expect(service(PreferencesService).hasCompletedOnboarding()).toBe(true)
  await vi.waitUntil(() => !securely.get('offlineDrafts')!.includes('signUp'))
  await vi.advanceTimersByTimeAsync(3500)
  // Who gets codes by SMS already is not asked for a number.
  expect([service(RouterService).current?.name, prompted.mock.calls]).toEqual(['app.home', []])
})

it('finishes with those answers also when the member has signed in before this screen opens', async () => {
  answers.set('createV2', () => Promise.reject(new TypeError('No network')))
  const first = await readyToSignUp()
  await first.createUser()
  first.end()

  await startApp()
  await switchNetwork(true)
  await signIn({ email: 'joan@example.org', twoFactor: 'email' })
  const prompted = vi.fn()
  on('event:accountSMSPrompt', prompted)
  await begin()
  await vi.waitFor(() =>
    expect(service(OverlayService).getModalById('CustomizingCompleteModal')).toBeDefined(),
  )
  expect(service(RouterService).current?.name).toBe('app.onboarding')
  await vi.advanceTimersByTimeAsync(3500)
  expect(prompted).toHaveBeenCalledOnce()
})

it('leads home whoever was sent here before the server told that all is answered', async () => {
  await signIn()
  await begin()
  await signIn({}, [{ preference: 'last_nux_state', value: 'completed' }])
  await vi.waitFor(() => expect(service(RouterService).current?.name).toBe('app.home'))
})

it('leads a member on who signs in here with a code, and whose data comes another way', async () => {
  const onboarding = await begin()
  onboarding.showLoginSignup('login')
  Object.assign(onboarding.loginData, { email: 'joan@example.org', password: 'Quiet-River-7' })
  answers.set('login', () => Response.json({ twoFactor: 'email' }))
  await onboarding.login()
  await vi.waitFor(() => expect(service(OverlayService).getModalById('modal2FA')).toBeDefined())
  await signIn({}, [{ preference: 'last_nux_state', value: 'completed' }])
  await vi.waitFor(() => expect(service(RouterService).current?.name).toBe('app.home'))
  expect(service(OverlayService).modalIsOpen()).toBe(false)
})

it.each<[TextKey, (onboarding: OnboardingCtrl) => void]>([
  ['LOGIN_ERROR_MISSING_NAME', ({ signUpData }) => Object.assign(signUpData, { name: '', email: '' })],
  ['LOGIN_ERROR_MISSING_EMAIL', ({ signUpData }) => (signUpData.email = '')],
  ['LOGIN_ERROR_INVALID_EMAIL', ({ signUpData }) => (signUpData.email = 'joan@example')],
  ['LOGIN_ERROR_MISSING_PASSWORD', ({ form }) => (form.new_password = '')],
  ['PW_ERROR_UPPERCASE', ({ form }) => (form.new_password = 'abc')],
  ['PW_ERROR_APP_NAME', ({ form }) => (form.new_password = 'My-Tarnwick-7')],
  ['YOU_MUST_ACCEPT_TERMS', ({ signUpData }) => (signUpData.agreed = false)],
])('says %s before it sends anything', async (key, spoil) => {
  const onboarding = await readyToSignUp()
  spoil(onboarding)
  await onboarding.createUser()
  expect(onboarding.errorMessage).toBe(t(key))
  expect(calls()).not.toContain('createV2')
})

it.each<[TextKey, () => Response | Promise<Response>]>([
  ['LOGIN_ERROR_EMAIL_IN_USE', () => Response.json({}, { status: 409 })],
  ['LOGIN_ERROR_CREATING_USER', () => Response.json({}, { status: 500 })],
  ['LOGIN_ERROR_CREATING_USER', () => Promise.reject(new TypeError('No network'))],
])('says %s when there is no account after all, and knows the next try as the same', async (key, answer) => {
  const created = answers.get('createV2')!
  answers.set('createV2', answer)
  const onboarding = await readyToSignUp()
  await onboarding.createUser()
  expect([onboarding.errorMessage, onboarding.loading, onboarding.form.new_password]).toEqual([
    t(key),
    false,
    'Quiet-River-7',
  ])
  answers.set('createV2', created)
  await onboarding.createUser()
  const [first, second] = sent.filter(([call]) => call === 'createV2').map(([, body]) => body)
  expect(first).toEqual(second)
  expect(service(AccountService).isLoggedIn()).toBe(true)
})

it('asks once about an address that looks mistyped', async () => {
  const onboarding = await readyToSignUp()
  onboarding.signUpData.email = 'joan@gmial.com'
  await nextTick()
  await onboarding.createUser()
  expect([onboarding.suggestedEmail, calls().includes('createV2')]).toEqual(['joan@gmail.com', false])
  await onboarding.useSuggestedEmail()
  expect(sent.find(([call]) => call === 'createV2')![1]).toMatchObject({ email: 'joan@gmail.com' })
})
