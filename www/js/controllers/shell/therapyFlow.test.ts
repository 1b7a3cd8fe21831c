/*
 * Checks that the window of the therapy upgrade and its screens go together: opening it moves the
 * router to the first page, and each way of ending tried here brings the router back to where the
 * member set out. The window is opened through the therapy service or by an address, and `isOpen`
 * is polled because it appears some time after the call.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import { OverlayService } from '../../clientservices/shell/overlayService.ts'
import { RouterService } from '../../clientservices/shell/routerService.ts'
import { TherapyService } from '../../clientservices/therapy/therapyService.ts'
import { pressBackButton } from '../../foundation/backButton.ts'
import { forgetListeners } from '../../foundation/events.ts'
import { forgetServices, service } from '../../foundation/reactive.ts'
// The window has it loaded in time.
import '../therapy/modals.ts'
import { FlowGuard } from './flowGuard.ts'

// The guard comes last, as the resets would take its listeners away.
beforeEach(() => {
  forgetServices()
  forgetListeners()
  new FlowGuard()
})

const router = () => service(RouterService)
const overlays = () => service(OverlayService)
const open = () => service(TherapyService).upgradeModal.open()
const isOpen = () => overlays().getModalById('TherapyUpgradeModal') !== undefined

// The endings are functions because the services they need are made anew for each test.
it.each<[string, () => unknown]>([
  ['the cross of the first page', () => service(TherapyService).upgradeModal.dismiss()],
  ['the back button on the first page', () => pressBackButton()],
  ['a booking, which closes all windows', () => overlays().closeAllModals()],
  [
    'a screen outside',
    () =>
      router()
        .go('app.relax')
        .catch(() => {}),
  ],
])('leads back to where the member has set out, and opens again, after %s', async (_, end) => {
  await router().go('app.home')
  await router().go('app.path', { pathId: '5' })
  // The second round shows that the first has left nothing behind that keeps the window from
  // opening.
  for (const time of [1, 2]) {
    // Attached before the end is brought about, so that the rejection finds a handler when it
    // comes.
    const ended = expect(open(), `time ${time}`).rejects.toBeUndefined()
    // A second call while the window is on its way resolves, whereas the first stays pending until
    // the end.
    await expect(open()).resolves.toBeUndefined()
    await vi.waitUntil(isOpen)
    expect(router().current?.name).toBe('app.therapy.upgrade.home')
    await end()
    await ended
    await vi.waitUntil(() => router().current?.name === 'app.path')
    // `app.home` is still the previous screen: the pages of the flow have left no entry between it
    // and the journey.
    expect([isOpen(), router().current?.params.pathId, router().previous?.name]).toEqual([
      ...[false, '5', 'app.home'],
    ])
  }
})

it('stays open from step to step; the back button leads one back', async () => {
  await router().go('app.home')
  void open()
  await vi.waitUntil(isOpen)
  await router().go('app.therapy.upgrade.therapyAssess')
  pressBackButton()
  await router().settled
  expect([isOpen(), router().current?.name]).toEqual([true, 'app.therapy.upgrade.home'])
})

it.each([
  ['/app/therapy/upgrade/therapists', true],
  ['/app/therapy/upgrade/therapists', false],
  ['/app/assess', false],
])('begins at the first page for the address %s; at the start: %s', async (address, isStart) => {
  if (!isStart) await router().go('app.goals')
  await router()
    .open(address)
    .catch(() => {})
  // At the start there was no screen before the address. Home is opened here, and is then what
  // lies behind the flow.
  if (isStart) await router().go('app.home')
  await vi.waitUntil(isOpen)
  expect(router().current?.name).toBe('app.therapy.upgrade.home')
  expect(router().previous?.name).toBe(isStart ? 'app.home' : 'app.goals')
})
