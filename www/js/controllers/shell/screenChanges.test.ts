/*
 * Sends the router through screen changes and checks how the shell's controllers answer: refusing
 * screens without a network, putting a journey's introduction in between, naming style classes and
 * holding the back button. A test creates just the controller it is about, and does so first,
 * because the controllers start to listen in their constructors. Tests and controllers share their
 * services through `service()`, so a test can change a service and see the controller follow.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import type { StateName } from '../../app.routes.ts'
import { PreferencesService } from '../../clientservices/account/preferencesService.ts'
import { Environment } from '../../clientservices/core/environmentService.ts'
import { OverlayService } from '../../clientservices/shell/overlayService.ts'
import { RouterService } from '../../clientservices/shell/routerService.ts'
import { ShellService } from '../../clientservices/shell/shellService.ts'
import { forgetListeners } from '../../foundation/events.ts'
import { forgetServices, service } from '../../foundation/reactive.ts'
import { OfflineGuard } from './offlineGuard.ts'
import { PageClasses } from './pageClasses.ts'
import { ScreenFollowUp } from './screenFollowUp.ts'
import { ShellBack } from './shellBack.ts'

// Services and listeners outlive a single test. Without both resets a controller of one test would
// still react in the next, and a replaced `isOnline` would stay.
beforeEach(() => {
  forgetServices()
  forgetListeners()
})

/**
 * Looked up at each call, as the instance is dropped before each test.
 */
const router = () => service(RouterService)

it.each<[StateName, opens: boolean, message: string | undefined]>([
  ['app.collection', false, 'COLLECTION_OFFLINE_ERROR'],
  ['app.therapy.upgrade.home', true, undefined],
  ['app.therapy.upgrade.insurance', false, 'GENERIC_OFFLINE_ERROR'],
  ['app.path', true, undefined],
  ['videochat', true, undefined],
])('without a network, %s opens: %s', async (name, opens, message) => {
  new OfflineGuard()
  const alerts = vi.spyOn(service(OverlayService), 'showAlert').mockResolvedValue()
  // Opened while there is still a network, so that a refused change has a screen to stay on.
  await router().go('app.home')
  service(Environment).isOnline = () => false
  // A refusal may reject `go`. What counts is where the router stands afterwards.
  await router()
    .go(name)
    .catch(() => {})
  expect(router().isIn(name)).toBe(opens)
  // One alert gives a list with its message, none gives an empty list, so a second alert would
  // fail as well.
  expect(alerts.mock.calls.flat()).toEqual(message ? [message] : [])
})

it('lets a member go back without a network, to whatever screen', async () => {
  new OfflineGuard()
  await router().go('app.paths')
  await router().go('app.path')
  service(Environment).isOnline = () => false
  await router().back()
  expect(router().current?.name).toBe('app.paths')
})

it('shows the introduction of journey 5 until it is completed, with the way on and back', async () => {
  new ScreenFollowUp()
  await router().go('app.paths')
  await router().go('app.path-day', { pathId: '5', dayId: '2' })
  // The introduction is opened from a listener that nobody awaits; `go` alone may return before it
  // is there.
  await router().settled
  const { name, params } = router().current!
  expect(name).toBe('app.journey-help')
  // `pathId` has become the number 5 for the introduction, while `nextStateParams` keep the
  // strings of the first call.
  expect(params).toMatchObject({ pathId: 5, nextState: 'app.path-day', backState: 'app.paths' })
  expect(params.nextStateParams).toMatchObject({ pathId: '5', dayId: '2' })
  await router().back()
  await router().settled
  expect(router().current?.name).toBe('app.paths')

  service(PreferencesService).userPreferences = { completed_journey_intro_5: 'true' }
  await router().go('app.path-day', { pathId: '5', dayId: '3' })
  await router().settled
  expect(router().current?.name).toBe('app.path-day')
})

it('puts the screen into the style classes of the page', async () => {
  // Must come before the change to the sign-in screen, or the 350 ms would run on the real clock.
  vi.useFakeTimers()
  const classes = new PageClasses()
  const opened = async (name: StateName) => {
    await router().go(name)
    return classes.names
  }
  expect(await opened('app.therapy.upgrade.home')).toEqual(['app-therapy.upgrade.home'])
  expect(await opened('app.progress-moodTab')).toEqual(['app-progress-mood'])
  expect(await opened('app.onboarding')).toEqual(['app-onboarding'])
  expect(await opened('app.login')).toEqual(['app-onboarding', 'app-login'])
  vi.advanceTimersByTime(350)
  expect(classes.names).toEqual(['app-login'])
  vi.useRealTimers()
})

it("keeps the browser's back button from leaving the app while a mood is written", async () => {
  const back = new ShellBack()
  await router().go('app.home')
  // Home is the first screen here, so there is no previous one and the browser may go on.
  expect(back.goBackInBrowser()).toBe(false)
  service(ShellService).isEditingMood = true
  expect(back.goBackInBrowser()).toBe(true)
  expect(router().current?.name).toBe('app.home')
})
