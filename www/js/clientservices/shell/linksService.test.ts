/*
 * Runs links through the started app and checks which screen the router ends on. Each test gets a
 * new phone, a fetch that answers with an empty object, and a network that is on. Most sign in and
 * go to Home first, then hand an address to LinksService or a call to ExternalActions, and wait
 * for the router to come to rest before they compare addresses, history or toasts.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import { broadcast, on } from '../../foundation/events.ts'
import { service } from '../../foundation/reactive.ts'
import { attribution } from '../../platform/attribution.ts'
import { browser } from '../../platform/browser.ts'
import { plainStore } from '../../platform/plainStore.ts'
import { newPhone, signIn, startApp, switchNetwork } from '../../testing/runningApp.ts'
import { PreferencesService } from '../account/preferencesService.ts'
import { ActivityCatalogue } from '../activities/activityCatalogue.ts'
import { GeneralService } from '../core/generalService.ts'
import { PathService } from '../paths/pathService.ts'
import type { Meditation } from '../relax/meditation.ts'
import { ExternalActions } from './externalActions.ts'
import { LinksService } from './linksService.ts'
import { RouterService } from './routerService.ts'

/**
 * Links name this exercise by its outer id, 4; `meditationId=5` finds nothing.
 */
const breathing = { id: 4, activity: { id: 9, activity: 'COMPLETED_BREATHING' } } as Meditation

beforeEach(async () => {
  newPhone()
  vi.stubGlobal('fetch', async () => Response.json({}))
  await startApp()
  await switchNetwork(true)
  // Runs parked links at once. It has to follow `startApp`, since the start sets its own
  // `whenOpen`.
  service(LinksService).whenOpen = (run) => run()
  attribution.client = undefined
})

/**
 * The personal group 5 is what `/feed` gets as its `groupId`. Setting the exercises here lets a
 * link to one go on without waiting for them.
 */
async function atHome() {
  await signIn({ personalGroupId: 5 })
  service(ActivityCatalogue).setMeditationActivities([breathing])
  await service(RouterService).go('app.home')
}

/** Where the app stands once nothing moves any more. */
async function place() {
  const router = service(RouterService)
  // `openURL` returns no promise for the way it starts, so `settled` is read only after a pause,
  // when the change of screen is under way.
  await new Promise((resolve) => setTimeout(resolve, 30))
  await router.settled
  return router.current?.address
}

// In the second row the scheme and `#` are cut off, `other` is dropped because the screen does not
// know it, and `a%20b` stays undecoded, so its percent sign is written as `%25` in the new
// address. `/App/relax` becomes `/app/App/relax`, which no screen has. The therapist's posts lack
// a `groupId`: their tab opens, and the way ends there.
it.each([
  ['hollbrin:/relax', '/app/relax'],
  ['hollbrin:#/app/habits?date=a%20b&other=1', '/app/habits?date=a%2520b'],
  ['hollbrin:/', '/app/home'],
  ['hollbrin:/sleep-routines/routines/new', '/app/sleep-routines/routines/new'],
  ['hollbrin:/feed', '/app/feed?groupId=5'],
  ['hollbrin:/circlesupport/supporters', '/app/circlesupport/wizard-intro'],
  ['hollbrin:/relax/activityConfig?meditationId=4', '/app/relax/activityConfig?meditationId=4'],
  // They lead nowhere.
  ['hollbrin:/relax/activityConfig?meditationId=5', '/app/home'],
  ['hollbrin:/App/relax', '/app/home'],
  ['hollbrin:/relax/', '/app/home'],
  ['hollbrin:/login?showDataDisclaimer=true', '/app/home'],
  ['hollbrin:javascript:alert(1)', '/app/home'],
  ['hollbrin:/therapy/therapist/posts', '/app/careteamtab'],
])('opens %s at %s', async (link, address) => {
  await atHome()
  service(LinksService).handleOpenURL(link)
  expect(await place()).toBe(address)
})

it('opens another tab by its first screen, so that the way back leads there', async () => {
  await atHome()
  const router = service(RouterService)
  // The server answers before the tab's first screen has loaded.
  router.loadScreen = () => new Promise((loaded) => setTimeout(loaded, 5))
  service(LinksService).openURL('/collection/3')
  expect([await place(), router.previous?.name]).toEqual(['/app/collection/3', 'app.explore'])
  // Back in the Home tab, the next link has to change tabs again, and `app.tools` goes in before
  // the goals.
  await router.go('app.home')
  service(LinksService).openURL('/goals')
  expect([await place(), router.previous?.name]).toEqual(['/app/goals', 'app.tools'])
  // This screen is in `OPEN_DIRECTLY`, so no first screen comes between it and the goals.
  // `backStateParams` is neither a query parameter of the screen nor a place, and is left out.
  service(LinksService).openURL('/progress/moodTab?tab=skills&backStateParams=x')
  expect(await place()).toBe('/app/progress/moodTab?tab=skills')
  expect([router.current?.params, router.previous?.name]).toEqual([{ tab: 'skills' }, 'app.goals'])
})

it('opens the web over the app, and nothing while nobody is signed in', async () => {
  const openInApp = vi.spyOn(browser, 'openInApp').mockReturnValue()
  // An address without the app's scheme is parked first. As `whenOpen` runs at once, it is taken
  // out again and opened within this same call.
  service(LinksService).handleOpenURL('https://example.org/help')
  expect(openInApp).toHaveBeenCalledWith('https://example.org/help')
  // Without a session the link is dropped rather than parked, so signing in afterwards does not
  // bring it back.
  service(LinksService).openURL('/relax')
  await atHome()
  expect(await place()).toBe('/app/home')
})

it('gives up where what a link needs cannot come, and says so', async () => {
  const toast = vi.spyOn(service(GeneralService), 'showToast').mockReturnValue()
  // Signs in without `atHome`, because the exercises must still be missing for the link to wait.
  await signIn()
  await service(RouterService).go('app.home')
  const open = () => service(LinksService).openURL('/relax/activityConfig?meditationId=4')
  open()
  await place()
  expect(toast).not.toHaveBeenCalled()
  // Ends the wait of the first link, which gives the first toast. The second link gives up at once
  // because the phone is offline.
  broadcast('event:userContextInitFailed')
  await place()
  await switchNetwork(false)
  open()
  await place()
  expect(toast.mock.calls.map(([text]) => text)).toEqual(['DEEP_LINK_ERROR', 'DEEP_LINK_ERROR'])
  // Both waits have already resolved to false, and a promise settles only once: exercises that
  // come late open nothing.
  service(ActivityCatalogue).setMeditationActivities([breathing])
  expect(await place()).toBe('/app/home')
})

// This link has a handler too, but needs only the user context. If it waited for the exercises,
// which are never set here, the app would still stand at Home.
it('waits for the exercises only where it leads to one', async () => {
  await signIn()
  await service(RouterService).go('app.home')
  service(LinksService).openURL('/circlesupport/supporters')
  expect(await place()).toBe('/app/circlesupport/wizard-intro')
})

// An empty address stands for `/app/tools`, the tab's first screen, which is opened before the
// handler looks for the day. Only the locked day 53 gives a notice; an unknown day or journey ends
// there silently.
it.each([
  ['/5/days/51', '/paths/5/days/51'],
  ['/5/days/52?homeworkId=7', '/paths/5/days/52'],
  ['/5/days/53', '/paths/5', 'PATH_DAY_NOT_UNLOCKED'],
  ['/5/days/54', ''],
  ['/6/days/52', ''],
  ['/x/days/0', ''],
])('follows a link to the day %s of a journey', async (link, address, notice = '') => {
  const toast = vi.spyOn(service(GeneralService), 'showToast').mockReturnValue()
  await atHome()
  const pathDays = [51, 52, 53].map((id, ordinal) => {
    const activity = { id: id * 10, pathId: 5, pathDayId: id, type: 'MOOD' as const, name: '' }
    return { id, pathId: 5, ordinal, name: '', pathDayActivities: [activity] }
  })
  // Only activity 510 of day 51 is done, so day 52 is the next one open and day 53 is still
  // locked.
  const pathProgress = [{ pathId: 5, pathDayId: 51, pathDayActivityId: 510, updatedAt: 0 }]
  service(PathService).setPathContext({ paths: [{ id: 5, name: '', pathDays }], pathProgress })
  service(PreferencesService).setUserPreference('completed_journey_intro_5', 'true')
  service(LinksService).openURL(`/tools/paths${link}`)
  expect(await place()).toBe(`/app/tools${address}`)
  // Joining flattens the calls to one text, `PATH_DAY_NOT_UNLOCKED,true,bottom`; no call gives an
  // empty text, which equals the empty notice.
  expect(toast.mock.calls.join()).toBe(notice && `${notice},true,bottom`)
})

it('follows all that a link of the link service carries', async () => {
  await atHome()
  const added = vi.fn()
  on('event:addToHopeBoard', added)
  // The `id` within `eventData` must lose: the event's own name is written over it when the event
  // is parked.
  const data = { event: 'addToHopeBoard', eventData: '{"url":"a.jpg","id":"webResume"}', url: '/habits' }
  attribution.client = {
    setUser: async () => {},
    forgetUser: async () => {},
    sendEvent() {},
    takeLink: async () => ({ data: { ...data, $is_enabled: 'false' } }),
  }
  await service(LinksService).handleDeepLinks()
  await vi.waitUntil(() => added.mock.calls.length)
  expect(added).toHaveBeenCalledWith({ id: 'addToHopeBoard', url: 'a.jpg' })
  // The flag stays set because the link leads to the habits; only following a link to a collection
  // clears it.
  expect(service(LinksService).disabledAttributionLink).toBe(true)
  // Taking a parked link removes its key, so nothing is left to run a second time.
  expect(plainStore.keys().filter((key) => key.startsWith('external'))).toEqual([])
})

it('lets nothing from outside do more than what is listed', async () => {
  const report = vi.spyOn(console, 'error').mockReturnValue()
  const [signedOut, resumed] = [vi.fn(), vi.fn()]
  on('event:loginRequired', signedOut)
  on('event:webResume', resumed)
  const gate = service(ExternalActions)
  // Called before anyone has signed in, this neither moves the app later nor counts as an error.
  gate.callFunction('goToRelax')
  await atHome()
  expect(await place()).toBe('/app/home')
  expect(report).not.toHaveBeenCalled()

  gate.raiseEvent({ id: 'loginRequired' })
  gate.raiseEvent({ id: 'webResume' })
  // `constructor` and `__proto__` are names that plain objects inherit, so a bare lookup would
  // find something for them.
  for (const name of ['signOut', 'constructor', 'goToProgress', '__proto__']) gate.callFunction(name)
  // One report for `loginRequired` and one for each of the four names; `webResume` is let through.
  expect(report).toHaveBeenCalledTimes(5)
  expect([signedOut.mock.calls.length, resumed.mock.calls.length]).toEqual([0, 1])

  gate.callFunction('goToCommunityById', '711')
  expect(await place()).toContain('/app/communities/help?intro=true&groupId=711')
  // The same name was refused in the loop above, where the third argument was missing.
  gate.callFunction('goToProgress', '', 'card')
  expect(await place()).toBe('/app/progress/moodTab')
})
