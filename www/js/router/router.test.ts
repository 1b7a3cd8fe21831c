/*
 * Drives a real router over a small table of states and checks what comes of it in three places:
 * the current entry, the history, and the stage's screens. The controllers do little more than
 * note each step of their lives in `life`, which tests compare as a list. The router does not wait
 * for the stage to finish showing a screen, so tests call `settled` after a change before they
 * read late steps such as `left`. `visit` does both and then empties the log, so that a test sees
 * just its own steps.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import { defineComponent } from 'vue'
import { forgetBackActions, onBackButton, pressBackButton } from '../foundation/backButton.ts'
import { Controller } from '../foundation/controller.ts'
import { setErrorHandler } from '../foundation/errors.ts'
import { forgetListeners, on } from '../foundation/events.ts'
import { setOverlayLayers } from '../foundation/layers.ts'
import { service } from '../foundation/reactive.ts'
import { ScreenCtrl, type ScreenState } from '../foundation/screenCtrl.ts'
import { ModalStack } from '../overlays/modalStack.ts'
import { Router } from './router.ts'
import { screen, type Template } from './screen.ts'
import type { StateRow } from './states.ts'

/**
 * The order matters, because `match` takes the first state that fits: `/app/list/new` finds
 * `app.item` with the id `new`, not `app.item-new` further down. Rows without a view, `app` and
 * `app.flow`, only serve their children and cannot be entered.
 */
const rows = [
  { name: 'app', url: '/app', data: { habitId: 1, message: 'offline' } },
  { name: 'app.home', url: '/home', view: 'home', cache: true },
  { name: 'app.list', url: '/list?sort', view: 'home', cache: true, reloadOnSearch: false },
  { name: 'app.item', url: '/list/{id}?tab', view: 'home', params: { record: null, marks: [], tab: 'all' } },
  { name: 'app.item-new', url: '/list/new', view: 'home', cache: true },
  { name: 'app.help', url: '/help', view: 'home', data: { message: '' } },
  { name: 'app.me', url: '/me', view: 'me', cache: true },
  { name: 'app.me-detail', url: '/me/detail', view: 'me' },
  { name: 'app.flow', url: '/flow' },
  { name: 'app.flow.first', url: '/first', view: 'flow', cache: true },
  { name: 'app.flow.second', url: '/second', view: 'flow' },
  { name: 'app.flow.second.part', url: '/part', view: 'flow' },
  { name: 'app.secret', url: '/secret', view: 'home', resolve: () => false },
  { name: 'call', url: '/call', view: 'page' },
] as const satisfies StateRow[]
type Name = (typeof rows)[number]['name']

/** The steps of the screens' lives, such as `made app.home`. */
let life: string[] = []

class TestCtrl extends ScreenCtrl {
  /**
   * Has to stand above `made`: fields are set from top to bottom, and the next one already calls
   * it.
   */
  private readonly note = (step: string) => life.push(`${step} ${this.state.name}`)
  readonly made = this.note('made')
  override beforeEnter() {
    this.note('beforeEnter')
  }
  override entered() {
    this.note('entered')
  }
  override beforeLeave() {
    this.note('beforeLeave')
  }
  override left() {
    this.note('left')
  }
  override end() {
    // The base step runs first, so an `end` in the log also tells that it did not throw.
    super.end()
    this.note('end')
  }
}

const pair = screen(defineComponent({ props: { vm: { type: TestCtrl, required: true } } }), TestCtrl)

class TestRouter extends Router<Name> {
  /**
   * The base class builds no screens by default, which would leave `life` empty. As a field it can
   * be swapped on a single router, and some tests do so.
   */
  override loadScreen: Router<Name>['loadScreen'] = () => Promise.resolve(pair)
  constructor() {
    super(rows, { fallback: 'app.home', coveringViews: ['flow', 'page'] })
  }
}

let router: TestRouter
beforeEach(() => {
  forgetListeners()
  life = []
  router = new TestRouter()
})

/**
 * A timer fires only after the promise callbacks already waiting have run. It needs real timers;
 * under fake ones it would wait until somebody advances the clock.
 */
const settled = () => new Promise((resolve) => setTimeout(resolve))

/** Opens the screens one after another and forgets what happened on the way. */
async function visit(...names: Name[]) {
  // Each change is awaited, or the next would replace it and its promise would be rejected.
  for (const name of names) await router.go(name)
  // Late steps of the last change have to arrive before the log is emptied, or they would turn up
  // in the test's own list.
  await settled()
  life = []
}

const shown = (view: string) =>
  router.stage
    .screensOf(view)
    .filter(({ place }) => place === 'shown')
    .map(({ entry }) => entry.name)

it.each([
  ['/app/home', 'app.home', {}],
  ['/app/list/new', 'app.item', { id: 'new' }],
  ['/app/list/a%20b?tab=x%26y&other=1', 'app.item', { id: 'a b', tab: 'x&y' }],
  ['/app/list/100%?tab=', 'app.item', { id: '100%', tab: '' }],
  ['/app/flow/second/part', 'app.flow.second.part', {}],
  ['/app/list/1/more', undefined, {}],
  ['/app/flow', undefined, {}],
  ['/app/homes', undefined, {}],
  ['', undefined, {}],
])('finds the first state for the address %s', (address, name, params) => {
  // Rows without a name expect undefined, since `&&` stops there. `/app/flow` is one of them: its
  // state has no view, so `match` passes over it.
  expect(router.match(address)).toEqual(name && { name, params })
})

it('enters a state with what it declares: given values by reference, fresh defaults, texts from an address', async () => {
  const record = { id: 4 }
  await router.go('app.item', { id: 7, record, unknown: 1, tab: undefined })
  expect(router.current?.params).toEqual({ id: 7, record, marks: [], tab: 'all' })
  expect(router.current?.params.record).toBe(record)
  // Only what the url pattern declares gets into the address, so `record` and `marks` are missing
  // from it.
  expect(router.current?.address).toBe('/app/list/7?tab=all')
  expect(router.current?.data).toEqual({ habitId: 1, message: 'offline' })
  ;(router.current?.params.marks as unknown[]).push('mark')

  // The `mark` pushed into the earlier visit's array must not show up here, and the id is now the
  // text `7` instead of the number.
  await router.open('/app/list/7?tab=')
  expect(router.current?.params).toEqual({ id: '7', record: null, marks: [], tab: '' })

  await router.open('/app/nowhere')
  expect(router.current?.name).toBe('app.home')
  await router.go('app.help')
  expect(router.current?.data.message).toBe('')
})

it('refuses what cannot be entered, and the screen stays', async () => {
  await visit('app.home')
  const stop = on('event:screenChangeStart', ({ target, refuse }) => target.name === 'app.me' && refuse())
  // Each name fails at another point: no such state, a state without a view, a condition that
  // answers false, and the listener above.
  for (const name of ['app.nowhere', 'app.flow', 'app.secret', 'app.me'] as Name[]) {
    await expect(router.go(name), name).rejects.toThrow()
  }
  expect(router.current?.name).toBe('app.home')
  expect(life).toEqual([])

  // The listener still calls `refuse`, but a forced change goes on regardless.
  await router.go('app.me', {}, { force: true })
  expect(router.current?.name).toBe('app.me')
  stop()
})

it('lets the latest wish win, and nothing replaces a sign-out', async () => {
  await visit('app.home')
  // `go` takes its number before it first waits. The visit had 1, this has 2 and the next 3, so
  // this one finds itself outdated once its screen is loaded.
  const first = router.go('app.list')
  const last = router.go('app.me')
  await expect(first).rejects.toThrow()
  await last
  expect(router.current?.name).toBe('app.me')

  const away = router.go('app.home')
  // The member is still on `app.me`, so no change starts, yet the wish takes a new number and
  // thereby replaces the way to `app.home`.
  await router.go('app.me')
  await expect(away).rejects.toThrow()

  // Also for the same screen with other parameters.
  await router.go('app.list', { sort: 'old' })
  const elsewhere = router.go('app.home')
  // Only the query differs and the state has `reloadOnSearch: false`, so the entry is renamed in
  // place, which also cancels the change under way.
  await router.go('app.list')
  await expect(elsewhere).rejects.toThrow()
  expect(router.current).toMatchObject({ name: 'app.list', address: '/app/list' })

  const signOut = router.go('app.help', {}, { force: true })
  // Refused at once, before any listener is told, because a forced change is under way.
  await expect(router.go('app.home')).rejects.toThrow()
  await signOut
  expect(router.current?.name).toBe('app.help')
})

it('calls the steps of a life in order; a kept screen comes back as it was', async () => {
  await visit('app.home')
  await router.go('app.help')
  await settled()
  expect(life).toEqual([
    'beforeLeave app.home',
    'made app.help',
    'beforeEnter app.help',
    'left app.home',
    'entered app.help',
  ])

  life = []
  await router.back()
  await settled()
  // `app.home` is cached and returns without a second `made`; `app.help` is not, and ends.
  expect(life).toEqual([
    'beforeLeave app.help',
    'beforeEnter app.home',
    'left app.help',
    'end app.help',
    'entered app.home',
  ])

  await visit('app.list', 'app.help')
  // Without `forward` this would count as a step back to the previous visit and find its kept
  // screen.
  await router.go('app.list', {}, { direction: 'forward' })
  expect(life).toContain('made app.list')
})

it('lets a kept screen rest while others show: its back actions, timers, what it holds open and its windows', async () => {
  vi.useFakeTimers()
  let [actions, ticks, alarms, sockets] = [0, 0, 0, 0]
  class Part extends Controller {
    constructor() {
      super()
      this.every(1000, () => ticks++)
      this.later(5000, () => alarms++)
    }
  }
  class Busy extends TestCtrl {
    constructor(state: ScreenState) {
      super(state)
      this.onBackButton(1000, () => actions++)
      this.whileShown(() => {
        sockets++
        return () => sockets--
      })
    }
    override entered() {
      // The screen is entered again on the way back, when ticks have been counted; a second part
      // would double the timers.
      if (ticks === 0) this.part(Part)
    }
  }
  // The press comes first, so the action it sets off is already counted in the second place.
  const found = () => [pressBackButton(), actions, ticks, alarms, sockets]
  router.loadScreen = (state) =>
    Promise.resolve(state.name === 'app.home' ? { ...pair, controller: Busy } : pair)
  await router.go('app.home')
  await vi.advanceTimersByTimeAsync(2500)
  // After 2500 ms the one-second timer has fired twice, and the alarm at 5000 ms not yet.
  expect(found()).toEqual([true, 1, 2, 0, 1])
  const vm = router.stage.screensOf('home')[0]!.controller
  const overlays = service(ModalStack)
  await overlays.open({ modalId: 'menu', template: pair.template as Template<object>, vm })

  await router.go('app.help')
  expect(overlays.isAnyOpen()).toBe(false)
  await vi.advanceTimersByTimeAsync(60_000)
  expect(found()).toEqual([false, 1, 2, 0, 0])

  await router.back()
  await vi.advanceTimersByTimeAsync(0)
  // Of the minute away, one tick is made up for, not sixty, and the overdue alarm goes off once.
  expect(found()).toEqual([true, 2, 3, 1, 1])
  router.clearHistory()
  await router.go('app.help', {}, { replace: true })
  await vi.advanceTimersByTimeAsync(60_000)
  expect(found()).toEqual([false, 2, 3, 1, 0])
  vi.useRealTimers()
})

it('finds the first screen of a tab, and the one that the tab was left with, by every way', async () => {
  await visit('app.home', 'app.list', 'app.me', 'app.me-detail')
  // None of these is the previous entry, so each opens a new visit, but shows the screen that was
  // kept for the state.
  for (const name of ['app.list', 'app.me', 'app.home'] as const) await router.go(name)
  await settled()
  expect(life.filter((step) => step.startsWith('made'))).toEqual([])

  // Each earlier visit finds its screen again on the way back.
  for (let step = 0; step < 6; step++) await router.back()
  // Seven visits lie behind, so six steps reach the first. Only `app.me-detail` is not cached and
  // has to be built again.
  await settled()
  expect([router.current?.name, router.previous]).toEqual(['app.home', undefined])
  expect(life.filter((step) => step.startsWith('made'))).toEqual(['made app.me-detail'])
})

it('keeps three screens a view besides its first, and none that no way back leads to', async () => {
  await visit('app.home', 'app.list', 'app.item-new')
  await router.go('app.list', { sort: 'name' })
  await visit('app.help')
  const kept = () => router.stage.screensOf('home').filter(({ place }) => place === 'kept')
  // The first screen of the view does not count towards the three.
  expect(kept().map(({ entry }) => entry.name)).toEqual(['app.home', 'app.list', 'app.item-new', 'app.list'])

  router.clearCache('app.item-new')
  expect(life).toEqual(['end app.item-new'])
  router.clearHistory()
  expect(kept()).toEqual([])
  expect(router.previous).toBeUndefined()
})

it('opens the same state with other parameters as a new screen, but not for a query that is marked', async () => {
  await visit('app.home', 'app.list')
  await router.go('app.list', { sort: 'name' })
  expect(life).toEqual([])
  expect(router.current?.address).toBe('/app/list?sort=name')

  await router.go('app.item', { id: 1 })
  await router.go('app.item', { id: 2 })
  // Same id, other query: the entry changes in place, so two screens are made and the list ends
  // with one entry for id 2.
  await router.go('app.item', { id: 2, tab: 'old' }, { keepScreen: true })
  await settled()
  expect(life.filter((step) => step === 'made app.item')).toHaveLength(2)
  expect(router.entries.map(({ address }) => address)).toEqual([
    '/app/home',
    '/app/list?sort=name',
    '/app/list/1?tab=all',
    '/app/list/2?tab=old',
  ])
})

it('goes back across tabs, by number, past a left-out screen, and to the previous screen by name', async () => {
  await visit('app.home', 'app.help', 'app.me', 'app.me-detail')
  // From `app.me-detail`, one step is `app.me` and two are `app.help`; what was opened since is
  // forgotten.
  await router.back(-2)
  expect(router.current?.name).toBe('app.help')
  expect(router.entries.map(({ name }) => name)).toEqual(['app.home', 'app.help'])

  router.leaveOut()
  await router.go('app.item-new')
  expect(router.previous?.name).toBe('app.home')
  await router.go('app.me', {}, { replace: true })
  expect(router.previous?.name).toBe('app.home')
  // `app.home` is the previous entry, so going there by name is a step back and adds no second
  // visit.
  await router.go('app.home')
  expect(router.entries.map(({ name }) => name)).toEqual(['app.home'])
  await expect(router.back()).rejects.toThrow()
})

it('leaves the tab standing under a flow, and no trace of the flow in the history', async () => {
  await visit('app.me', 'app.me-detail')
  await router.go('app.flow.first')
  await router.go('app.flow.second')
  await router.go('app.flow.second.part')
  await settled()
  expect(router.isIn('app.flow.second')).toBe(true)
  expect([shown('me'), shown('flow')]).toEqual([['app.me-detail'], ['app.flow.second.part']])

  // Seen from a tab, the way back skips the three flow entries and finds the visit beneath, so the
  // tab's screen is never rebuilt.
  await router.go('app.me-detail')
  await settled()
  expect([shown('me'), shown('flow')]).toEqual([['app.me-detail'], []])
  expect(router.entries.map(({ name }) => name)).toEqual(['app.me', 'app.me-detail'])
  expect(life.filter((step) => step.startsWith('end app.flow'))).toHaveLength(3)
})

it('shows a substitute for a screen that cannot be made, with the way back', async () => {
  const told = vi.fn()
  setErrorHandler(told)
  await visit('app.home')
  router.stage.substitute = pair
  router.loadScreen = () => {
    class Broken extends TestCtrl {
      readonly value = (undefined as unknown as { missing: string }).missing
    }
    return Promise.resolve({ ...pair, controller: Broken })
  }
  await router.go('app.help')
  expect([shown('home'), told.mock.calls.length]).toEqual([['app.help'], 1])
  // `loadScreen` still answers the broken controller, but the kept screen of `app.home` needs no
  // new one.
  await router.back()
  expect(shown('home')).toEqual(['app.home'])
})

it('builds a screen anew in its place, also the first one of a tab', async () => {
  await visit('app.home', 'app.me')
  // Going to `app.me` by name would change nothing here, as state and parameters are the same;
  // `renew` puts a new entry in place of the old.
  await router.renew()
  await settled()
  expect(life).toContain('made app.me')
  expect(life).toContain('end app.me')
  expect(router.stage.screensOf('me')).toHaveLength(1)
  expect(router.previous?.name).toBe('app.home')
})

it("keeps a flow's last screen until its window is gone", async () => {
  await visit('app.home', 'app.flow.first')
  // While a host is registered, the flow's last screen stays drawn after the change; it ends when
  // the host is removed.
  const close = router.stage.addHost('flow', {
    slide: () => Promise.resolve(),
    announce: () => {},
    scrollToTop: () => {},
  })
  await router.go('app.home')
  await settled()
  expect(shown('flow')).toEqual(['app.flow.first'])
  close()
  expect(shown('flow')).toEqual([])
  expect(life.slice(-1)).toEqual(['end app.flow.first'])
})

it('leaves the back button to an alert that lies over the new screen', async () => {
  const [closeAlert, ask] = [vi.fn(), vi.fn()]
  const alert = 1
  setOverlayLayers([alert])
  onBackButton(400, closeAlert, alert)
  class Asking extends TestCtrl {
    constructor(state: ScreenState) {
      super(state)
      this.onBackButton(1000, ask)
    }
  }
  router.loadScreen = () => Promise.resolve({ ...pair, controller: Asking })
  await visit('app.home')

  // The screen's action has the higher number, 1000 against 400, but the alert's layer lies on top
  // and goes first.
  pressBackButton()
  expect([closeAlert, ask].map(({ mock }) => mock.calls.length)).toEqual([1, 0])
  setOverlayLayers([])
  pressBackButton()
  expect(ask).toHaveBeenCalledOnce()
  // Back actions outlive the router of a test, and the alert's would still be registered in a
  // later one.
  forgetBackActions()
})
