/*
 * Runs the preferences service inside a started app against a stubbed server, and follows changes
 * from setUserPreference through the offline queue to `taken` and `held`. Entries in `faults`
 * decide how the next requests end. The tests cover order after failures, refused changes,
 * unchanged values, and what wins when a user context brings older values. The last one checks
 * when a member is asked for a phone number. Each test begins signed in on a fresh phone with an
 * empty server.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import { on } from '../../foundation/events.ts'
import { service } from '../../foundation/reactive.ts'
import { plainStore } from '../../platform/plainStore.ts'
import { toasts } from '../../platform/toasts.ts'
import { handOutContext, newPhone, signIn, startApp, switchNetwork } from '../../testing/runningApp.ts'
import type { Preference } from '../memberSession/userContext.ts'
import { UserContextService } from '../memberSession/userContextService.ts'
import { LocaleService } from './localeService.ts'
import { MultiFactorAuthService } from './multiFactorAuthService.ts'
import { PreferencesService } from './preferencesService.ts'

type Fault = 'request lost' | 'reply lost' | 'server error' | 'closed before' | 'closed after' | 'refused'

/** What the server has taken, oldest first, and what it holds in the end. */
let taken: unknown[]
let held: Record<string, unknown>
/** What happens to the next requests. */
let faults: (Fault | undefined)[]

// The stub and the empty records come before the start and the sign-in, so that no request of
// those two meets the real fetch or a fault left by the test before.
beforeEach(async () => {
  newPhone()
  taken = []
  held = {}
  faults = []
  vi.stubGlobal('fetch', async (address: string, init: RequestInit) => {
    // Each request uses up one entry, whatever its address. That is why the tests fill `faults`
    // only after the sign-in is done.
    const fault = faults.shift()
    // The change is taken before the failure is played, so with `reply lost` and `closed after`
    // the server holds a change that the app must still count as unsent.
    if (!fault || fault === 'reply lost' || fault === 'closed after') take(address, init)
    if (fault?.endsWith('lost')) throw new TypeError('No answer')
    if (fault?.startsWith('closed')) await new Promise(() => {})
    return new Response('', { status: fault === 'server error' ? 500 : fault === 'refused' ? 400 : 200 })
  })
  await start()
  await signIn()
})

function take(address: string, init: RequestInit) {
  for (const { preference, value } of [JSON.parse(init.body as string) as Preference].flat()) {
    // A cleared preference has no value in its body, so it is recorded as undefined.
    taken.push(value)
    if (address.endsWith('/clearPreference')) delete held[preference]
    else held[preference] = value
  }
}

/** Like the shell, fetches the user context when it is asked to. */
async function start() {
  await startApp()
  await switchNetwork(true)
  on('event:userContextRefreshRequest', () => {
    const list = Object.entries(held).map(([preference, value]) => ({ preference, value }))
    void handOutContext({}, list as Preference[])
  })
}

/**
 * Functions and not constants, so that a call after a restart gets the service of the app now
 * running.
 */
const preferences = () => service(PreferencesService)
const locale = () => service(LocaleService)
const contexts = () => service(UserContextService)
const multiFactorAuth = () => service(MultiFactorAuthService)
const isSent = () => vi.waitUntil(() => preferences().offlinePreferences.length === 0, { interval: 1 })

const lasting = ['request lost', 'reply lost', 'server error', 'closed before', 'closed after'] as const
const everyPoint = lasting.flatMap((fault) => [0, 1, 2, 3].map((at) => [fault, at] as const))

it.each(everyPoint)('brings every change to the server in order: %s at change %i', async (fault, at) => {
  // Spreading the empty array turns its holes into undefined: position 2 gives two good requests
  // and then the fault.
  faults = [...Array<undefined>(at), fault]
  preferences().setUserPreference('tools', 'goals')
  preferences().setUserPreference('tools', 'goals,hope')
  preferences().setUserPreference('disable_streak', true)
  preferences().setUserPreference('tools', 'hope')
  await vi.waitUntil(() => faults.length === 0, { interval: 1 })
  // The hanging request never settles, so only a new start lets its change be sent again.
  if (fault.startsWith('closed')) await start()
  await switchNetwork(false)
  await switchNetwork(true)
  await isSent()

  // A change whose reply got lost comes twice, with nothing in between.
  const changes = taken.filter((value, index) => index === 0 || value !== taken[index - 1])
  // The switch arrives as the text 'true', because booleans are turned into texts before they are
  // queued.
  expect(changes).toEqual(['goals', 'goals,hope', 'true', 'hope'])
  expect(held).toEqual({ tools: 'hope', disable_streak: 'true' })
  expect(preferences().userPreferences).toEqual(held)
})

// A refusal rebuilds the values from the last list and then the queue's latest changes. So `tools`
// falls back to the listed 'hope', while 'rain', delivered but in no list yet, and the waiting
// `disable_streak` must both survive the rebuild.
it('takes back what the server refuses, says so, and goes on with the next change', async () => {
  const told = vi.spyOn(toasts, 'show')
  await handOutContext({}, [{ preference: 'tools', value: 'hope' }])
  await preferences().setUserPreference('bg_audio_src', 'rain')
  taken = []
  faults = ['refused']
  const onSaved = vi.fn()
  const refused = preferences().setUserPreference('tools', 'goals', onSaved)
  const next = preferences().setUserPreference('disable_streak', false, onSaved)

  expect(await Promise.all([refused, next])).toEqual(['refused', 'delivered'])
  expect(told).toHaveBeenCalledTimes(1)
  // Only the delivered change runs the function; the refused one leaves it alone.
  expect(onSaved).toHaveBeenCalledTimes(1)
  expect(taken).toEqual(['false'])
  expect(preferences().userPreferences).toEqual({
    tools: 'hope',
    bg_audio_src: 'rain',
    disable_streak: 'false',
  })
})

it('leaves an unchanged value alone, unless an older change of it still waits', async () => {
  const onSaved = vi.fn()
  expect(await preferences().setUserPreference('engagement_streak_count', '5', onSaved)).toBe('delivered')
  // Compared as text, the number 5 equals the stored '5', and nothing waits, so no request goes
  // out.
  expect(await preferences().setUserPreference('engagement_streak_count', 5, onSaved)).toBe('unchanged')
  expect(await preferences().setUserPreference('engagement_streak_count', undefined, onSaved)).toBe(
    'unchanged',
  )
  expect(onSaved).toHaveBeenCalledTimes(1)

  await switchNetwork(false)
  expect(await preferences().setUserPreference('engagement_streak_count', 6, onSaved)).toBe('kept')
  // The value is already 6 here, but the first change still waits, so this one joins the queue
  // too. It shows up as the second 6 in `taken`.
  expect(await preferences().setUserPreference('engagement_streak_count', 6, onSaved)).toBe('kept')
  expect(await preferences().clearUserPreference('engagement_streak_count')).toBe('kept')
  // One run from '5' and two from the kept sixes; clearing was given no function.
  expect(onSaved).toHaveBeenCalledTimes(3)
  await switchNetwork(true)
  await isSent()
  // Numbers travel as numbers, since only booleans become texts on the way out. The undefined at
  // the end is the clearing, which leaves `held` empty.
  expect(taken).toEqual(['5', 6, 6, undefined])
  expect(held).toEqual({})
})

// Waiting changes are laid over the list, so the listed 'true' for `receive_emails` loses to the
// waiting 'false'. The zone, which the list lacks, stays and reaches the locale service as well.
it('keeps changes in force when the server sends its older values', async () => {
  await switchNetwork(false)
  await preferences().saveUserPreferences([{ preferred_timezone: 'Asia/Tokyo' }, { receive_emails: false }])
  await handOutContext({}, [{ preference: 'receive_emails', value: 'true' }])
  expect(preferences().userPreferences).toEqual({
    preferred_timezone: 'Asia/Tokyo',
    receive_emails: 'false',
  })
  expect(locale().getUserTimeZone()).toBe('Asia/Tokyo')
})

it('keeps a change that the server took while its older list was on the way', async () => {
  await preferences().setUserPreference('tools', 'hope')
  // This server answers without one.
  const context = contexts()
    .findUserContext()
    .catch(() => {})
  // Delivered after the context was asked for and before that call is awaited, so the list may not
  // know it yet. `tools` was delivered before the asking, so there the list's 'goals' wins over
  // 'hope'.
  await preferences().setUserPreference('receive_emails', false)
  await context
  await handOutContext({}, [
    { preference: 'tools', value: 'goals' },
    { preference: 'receive_emails', value: 'true' },
  ])
  expect(preferences().userPreferences).toEqual({ tools: 'goals', receive_emails: 'false' })
})

// The columns after the title are the user's fields, whether this is a sign-in, whether a new
// number waits, and whether the question is expected. A sign-in outweighs a waiting number, and
// codes by SMS outweigh a sign-in.
it.each([
  ['a start or refresh', {}, false, false, true],
  ['a refresh while a new number waits for its code', {}, false, true, false],
  ['a sign-in meanwhile', {}, true, true, true],
  ['codes by SMS already', { twoFactor: 'sms' }, true, false, false],
] as const)('asks for a phone number after %s', async (_, user, signedIn, hasNewNumber, isAsked) => {
  const asked = vi.fn()
  on('event:accountSMSPrompt', asked)
  await handOutContext({ twoFactor: 'email', ...user })
  if (hasNewNumber) plainStore.set(multiFactorAuth().PHONE_NUMBER_UPDATE_KEY, 'true')
  // Without completed onboarding promptForMFA returns early, and no row could expect a question.
  preferences().setUserPreferences([{ preference: 'last_nux_state', value: 'completed' }])
  multiFactorAuth().promptForMFA(false, signedIn)
  expect(asked).toHaveBeenCalledTimes(isAsked ? 1 : 0)
})
