import { markRaw } from 'vue'
import { broadcast } from '../foundation/events.ts'
import { Service } from '../foundation/reactive.ts'
import { buildAddress, matchAddress, type Params } from './addresses.ts'
import { ChangeRefused, type ChangeOptions } from './change.ts'
import { Entry } from './entry.ts'
import { History } from './history.ts'
import type { Screen } from './screen.ts'
import { Stage } from './stage.ts'
import { declareStates, paramsFor, sameParams, type State, type StateRow } from './states.ts'

export interface RouterSettings<Name extends string> {
  /** Opened by an address that no state has. */
  fallback: Name
  /** Views above the tabs. Leaving them for a tab leaves no trace of them in the history. */
  coveringViews: readonly string[]
}

/** Changes screens: one at a time, the latest wish wins. Knows states and views, and no feature. */
export abstract class Router<
  Name extends string = string,
  ParamsOf extends Record<Name, Params> = Record<Name, Params>,
> extends Service {
  /** In order of declaration. */
  readonly states: readonly State<Name>[]
  /** Where it answers nothing, the state changes and no screen is built. */
  loadScreen: (state: State<Name>) => Promise<Screen | undefined> = () => Promise.resolve(undefined)
  readonly stage: Stage
  private readonly history: History<Name>
  private readonly fallback: Name
  private calls = 0
  private latest = Promise.resolve()
  private underWay = { call: 0, force: false }

  constructor(rows: readonly StateRow<Name>[], settings: RouterSettings<Name>) {
    super()
    this.states = markRaw(declareStates(rows))
    this.history = markRaw(new History<Name>(settings.coveringViews))
    this.stage = markRaw(new Stage(this.history))
    this.fallback = settings.fallback
  }

  get current(): Entry<Name> | undefined {
    return this.history.current
  }

  /** Where one step back leads, maybe into another tab. */
  get previous(): Entry<Name> | undefined {
    return this.history.previous()
  }

  /** The history of the view that is shown, oldest entry first. */
  get entries(): readonly Entry<Name>[] {
    return this.current ? this.history.of(this.current.view) : []
  }

  /** The latest visit on the way back that fits. */
  findVisit(fits: (entry: Entry<Name>) => boolean) {
    let entry = this.previous
    while (entry && !fits(entry)) entry = entry.from
    return entry
  }

  /** The latest visit of another feature: from where the member came into this one. */
  get outside() {
    return this.findVisit(({ state }) => state.feature !== this.current?.state.feature)
  }

  /** Fulfilled when no change is under way, whatever came of it. */
  get settled() {
    return this.latest
  }

  /** The current entry, or the one of the tab that its flow covers. */
  get base(): Entry<Name> | undefined {
    const { current } = this
    return current && this.history.covers(current.view) ? this.history.beneath() : current
  }

  /** The tab that is shown or covered, or the sign-in screens. */
  get baseView() {
    return this.base?.view
  }

  /** Whether the state or one below it is shown. */
  isIn(name: Name) {
    return `${this.current?.name}.`.startsWith(`${name}.`)
  }

  match(address: string) {
    for (const state of this.states) {
      const params = state.view && matchAddress(state.pattern, address)
      if (params) return { name: state.name, params }
    }
    return undefined
  }

  addressOf<Target extends Name>(name: Target, params?: ParamsOf[Target]) {
    const state = this.find(name)
    return buildAddress(state.pattern, paramsFor(state, params ?? {}))
  }

  /** Fulfilled when the new screen is in place; rejected when the change was refused or replaced. */
  go<Target extends Name>(
    name: Target,
    params?: ParamsOf[Target],
    options: ChangeOptions = {},
  ): Promise<void> {
    return this.unwatched(this.enter(name, params ?? {}, options))
  }

  open(address: string, options: ChangeOptions = {}): Promise<void> {
    const { name, params } = this.match(address) ?? { name: this.fallback, params: {} }
    return this.unwatched(this.enter(name, params, options))
  }

  /** The sign of the number does not matter. */
  back(steps = 1, options?: ChangeOptions): Promise<void> {
    return this.backTo(this.history.stepsBack(Math.abs(steps)), options)
  }

  backTo(entry: Entry<Name> | undefined, options: ChangeOptions = {}): Promise<void> {
    if (!entry) return this.unwatched(Promise.reject(new ChangeRefused('There is no way back')))
    return this.unwatched(entry === this.current ? Promise.resolve() : this.change(entry, true, options))
  }

  /** Builds the screen that is shown anew: it could not be loaded before. */
  renew() {
    const { current } = this
    if (!current) return this.latest
    const options = { replace: true, animate: false }
    return this.unwatched(this.change(new Entry(current.state, current.params), false, options))
  }

  /** As a step back to its latest visit, which is found as it was left, or else as a new screen. */
  returnTo<Target extends Name>(name: Target, params?: ParamsOf[Target], options?: ChangeOptions) {
    const wanted = Object.entries(params ?? {}).filter(([, value]) => value != null)
    const visit = this.findVisit(
      (entry) =>
        entry.name === name &&
        wanted.every(([key, value]) => !(key in entry.params) || String(entry.params[key]) === String(value)),
    )
    return visit ? this.backTo(visit) : this.go(name, params, options)
  }

  /** Other name, parameters and address for the screen that is shown. Nobody is told and nothing is built anew. */
  update<Target extends Name>(name: Target, params?: ParamsOf[Target]) {
    this.rename(this.find(name), params ?? {})
  }

  /** The way back leads past the current screen from now on: the previous entry counts as the current one. */
  leaveOut() {
    this.history.leaveOut()
  }

  clearHistory(view?: string) {
    this.history.clear(view)
    this.stage.endKept()
  }

  /** The kept screens of that state, or all: a step back builds them anew. */
  clearCache(name?: Name) {
    this.stage.endKept((screen) => !name || screen.entry.name === name)
  }

  private async enter(name: Name, given: Params, options: ChangeOptions) {
    const state = this.find(name)
    if (!state.view) throw new ChangeRefused(`${name} only serves its children`)
    const params = paramsFor(state, given)
    const { current } = this
    if (current?.state === state) {
      if (sameParams(current.params, params)) return this.stay()
      const keepsScreen = options.keepScreen || state.reloadOnSearch === false
      if (keepsScreen && sameParams(current.params, params, state.pattern.queryParams)) {
        this.stay()
        return this.rename(state, params)
      }
    }
    const previous = this.history.previous(state.view)
    const isReturn = previous?.state === state && sameParams(previous.params, params)
    if (isReturn && options.direction !== 'forward') return this.change(previous, true, options)
    return this.change(new Entry(state, params), false, options)
  }

  /** The wish to be where the member is replaces an earlier one too. */
  private stay() {
    if (!this.underWay.force) this.underWay = { call: ++this.calls, force: false }
  }

  private rename(state: State<Name>, given: Params) {
    const { current } = this
    if (current) Object.assign(current, { state, params: paramsFor(state, given) })
  }

  private async change(entry: Entry<Name>, isReturn: boolean, options: ChangeOptions) {
    const { force = false } = options
    const call = ++this.calls
    let isRefused = this.underWay.force
    const refuse = () => (isRefused = true)
    if (!isRefused) broadcast('event:screenChangeStart', { target: entry, refuse })
    if (isRefused && !force) throw new ChangeRefused(`${entry.name} was refused`)
    // A listener has already gone elsewhere.
    if (this.underWay.call > call) throw new ChangeRefused(`${entry.name} was replaced`)

    this.underWay = { call, force }
    try {
      await settleConditions(entry.state)
      const screen = await this.loadScreen(entry.state)
      if (this.underWay.call !== call) throw new ChangeRefused(`${entry.name} was replaced`)
      this.commit(entry, isReturn, options, screen)
    } finally {
      if (this.underWay.call === call) this.underWay = { call: 0, force: false }
    }
  }

  private commit(entry: Entry<Name>, isReturn: boolean, options: ChangeOptions, screen?: Screen) {
    const left = this.current
    this.stage.prepareLeave()
    if (options.over) this.history.returnTo(this.latestOf(options.over as Name))
    if (options.replace) this.history.leaveOut()
    if (isReturn) this.history.returnTo(entry)
    else this.history.enter(entry)
    broadcast('event:screenChanged', { target: entry, left })
    const slides = left?.view === entry.view && options.animate !== false
    const direction = options.direction ?? (isReturn ? 'back' : 'forward')
    if (screen) void this.stage.show(entry, screen, isReturn, slides ? direction : undefined)
  }

  /** Most callers do not wait for a change, and one that does not happen is nobody's error. */
  private unwatched(change: Promise<void>) {
    this.latest = change.catch(() => {})
    return change
  }

  private latestOf(name: Name) {
    return this.findVisit((entry) => entry.name === name) ?? new Entry(this.find(name), {})
  }

  private find(name: Name) {
    const state = this.states.find((other) => other.name === name)
    if (!state) throw new ChangeRefused(`There is no ${name}`)
    return state
  }
}

async function settleConditions(state: State) {
  if (state.parent) await settleConditions(state.parent)
  if ((await state.resolve?.()) === false) throw new ChangeRefused(`${state.name} is not open`)
}
