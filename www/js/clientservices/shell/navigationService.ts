import { isTabRoot, TAB_ROOTS, type StateName, type StateParams } from '../../app.routes.ts'
import { Service, service } from '../../foundation/reactive.ts'
import type { ChangeOptions } from '../../router/change.ts'
import { RouterService } from './routerService.ts'

/** Moves between screens by name. */
export class NavigationService extends Service {
  private readonly router = service(RouterService)

  /** Fulfilled when the new screen is in place; rejected when the change was refused or replaced. */
  navigate<Name extends StateName>(name: Name, params?: StateParams[Name], options?: ChangeOptions) {
    return this.router.go(name, params, options)
  }

  goBack(steps?: number) {
    if (this.router.previous) void this.router.back(steps)
    else this.goToRoot()
  }

  /** One step back, or to the screen that this one belongs to, where nothing lies before it: after a reload. */
  goBackOr<Name extends StateName>(name: Name, params?: StateParams[Name]) {
    if (this.router.previous) void this.router.back()
    else void this.router.go(name, params, { replace: true, direction: 'back' })
  }

  /** A screen that was opened by its address alone has nothing before it, but must not be a dead end. */
  private goToRoot() {
    const { current, baseView } = this.router
    if (current?.name === 'app.home') return
    const root = baseView === 'loginContent' ? 'app.login' : TAB_ROOTS[baseView as keyof typeof TAB_ROOTS]
    const target = isTabRoot(current?.name) ? undefined : root
    void this.router.go(target ?? 'app.home', {}, { replace: true, direction: 'back' })
  }

  /**
   * Goes back to the oldest entry of a state in the current tab, or to the newest with `stopOnFirst`. Extra
   * steps lead further back, as far as the history goes. False: the tab's history does not have the state.
   */
  backToState(name: StateName, extraBacks = 0, stopOnFirst = false): boolean {
    const { entries } = this.router
    const named = entries.findIndex((entry) => entry.name === name)
    if (named < 0) return false
    const target = entries[named - Math.abs(extraBacks)] ?? entries[named]!
    const isTarget = (entry: { name: string }) => entry.name === target.name
    void this.router.backTo(stopOnFirst ? entries.findLast(isTarget) : entries.find(isTarget))
    return true
  }

  /** Changes a parameter of the oldest entry of a state that waits in the current tab's history. */
  updateParamsForState<Name extends StateName>(
    name: Name,
    param: keyof StateParams[Name] & string,
    value: unknown,
  ) {
    const entry = this.router.entries.find((other) => other.name === name)
    if (entry && param in entry.params) entry.params = { ...entry.params, [param]: value }
  }

  /** Other name, parameters and address for the screen that is shown. */
  navigateWithoutReload<Name extends StateName>(name: Name, params?: StateParams[Name]) {
    this.router.update(name, params)
  }

  /** The state that is shown: its name, parameters and data. */
  getCurrentState() {
    return this.router.current
  }

  clearHistory() {
    this.router.clearHistory()
  }

  goToExplore() {
    // Both states show the same screen.
    void this.navigate(this.router.current?.name === 'app.tools' ? 'app.tools' : 'app.explore')
  }

  goToRelax(params?: StateParams['app.relax']) {
    void this.navigate('app.relax', params)
  }

  goToPaths() {
    void this.navigate('app.paths')
  }

  goToThoughts(params?: StateParams['app.thoughts-list']) {
    void this.navigate('app.thoughts-list', params)
  }

  goToPersonalFeed(params?: StateParams['app.feed']) {
    return this.navigate('app.feed', params)
  }

  goToHabits(params?: StateParams['app.habits']) {
    void this.navigate('app.habits', params)
  }

  goToGoals(params?: StateParams['app.goals']) {
    void this.navigate('app.goals', params)
  }
}
