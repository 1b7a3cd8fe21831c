import { nextTick, shallowReactive } from 'vue'
import { reportCaught } from '../foundation/errors.ts'
import { SCREENS, topLayer } from '../foundation/layers.ts'
import type { Direction } from './change.ts'
import type { Entry } from './entry.ts'
import type { History } from './history.ts'
import { LiveScreen } from './liveScreen.ts'
import type { Screen } from './screen.ts'

/** A view's place on the page. */
export interface ViewHost {
  /** Fulfilled when the entering screen stands still. */
  slide(entering: LiveScreen, leaving: LiveScreen, direction: Direction): Promise<void>
  announce(entered: LiveScreen): void
  scrollToTop(screen: LiveScreen): void
}

/** Without the first screens of the tabs, which are always kept. */
const MOST_KEPT = 3

/** The screens that live, by the view that they fill. A view can have its screen before it has its place on the page. */
export class Stage {
  private readonly views = new Map<string, LiveScreen[]>()
  private readonly hosts = new Map<string, ViewHost>()
  private readonly history: History
  /** Stands in for a screen whose controller cannot be made, or whose template cannot be drawn. */
  substitute: Screen | undefined
  private current: LiveScreen | undefined
  private timesKept = 0
  /** The change whose new screen does not stand still yet. */
  private arrival: { readonly left: LiveScreen | undefined } | undefined

  constructor(history: History) {
    this.history = history
  }

  screensOf(view: string): readonly LiveScreen[] {
    if (!this.views.has(view)) this.views.set(view, shallowReactive([]))
    return this.views.get(view)!
  }

  addHost(view: string, host: ViewHost) {
    this.hosts.set(view, host)
    // A flow's first screen has been waiting for its window.
    if (this.current?.entry.view === view && !this.arrival) host.announce(this.current)
    return () => {
      if (this.hosts.get(view) === host) this.hosts.delete(view)
      if (this.current?.entry.view === view) return
      this.vacate(view)
      if (!this.arrival) this.finishArrival()
    }
  }

  /** Nothing of the screen can be drawn: the member would have no way back. */
  substituteBlank(screen: LiveScreen) {
    if (this.substitute && screen.template !== this.substitute.template)
      screen.replaceContent(this.substitute)
  }

  prepareLeave() {
    this.finishArrival()
    this.current?.leave()
  }

  /** Without a direction the screen stands at once. */
  async show(entry: Entry, screen: Screen, isReturn: boolean, direction?: Direction) {
    const screens = this.screensOf(entry.view) as LiveScreen[]
    const kept = entry.state.cache && this.findKept(entry, isReturn)
    const entering = kept || this.build(entry, screen)
    entering.entry = entry
    const arrival = (this.arrival = { left: this.current })
    this.current = entering
    entering.enter()

    const replaced = screens.find((other) => other.place === 'shown' && other !== entering)
    for (const view of this.views.keys()) if (this.isOutOfSight(view, entry.view)) this.vacate(view)
    entering.place = 'shown'
    if (!kept) screens.push(entering)

    await nextTick()
    const host = this.hosts.get(entry.view)
    if (replaced && direction) await host?.slide(entering, replaced, direction)
    if (this.arrival !== arrival) return
    this.finishArrival()
    entering.call('entered')
    host?.announce(entering)
  }

  scrollToTop() {
    if (this.current) this.hosts.get(this.current.entry.view)?.scrollToTop(this.current)
  }

  /** Ends kept screens: those that no way back leads to any more, the oldest above the limit, and the unwanted. */
  endKept(isUnwanted: (screen: LiveScreen) => boolean = () => false) {
    for (const screens of this.views.values()) {
      const kept = screens.filter(({ place }) => place === 'kept').sort((a, b) => b.keptAt - a.keptAt)
      const deeper = kept.filter(({ entry }) => !this.isFirst(entry))
      const ending = kept.filter(
        (screen) =>
          deeper.indexOf(screen) >= MOST_KEPT || !this.history.has(screen.entry) || isUnwanted(screen),
      )
      for (const screen of ending) this.end(screen)
    }
  }

  /** The first screen of a tab is always the same one, another is found where its tab was left with it. */
  private findKept(entry: Entry, isReturn: boolean) {
    const screens = this.screensOf(entry.view)
    const own = screens.find((screen) => screen.entry === entry)
    if (own || isReturn) return own
    const last = this.current?.entry.view === entry.view ? undefined : this.history.of(entry.view).at(-2)
    return screens.find(
      (screen) =>
        // One that is built anew must not find itself.
        screen !== this.current &&
        screen.entry.leadsTo(entry) &&
        (screen.entry === last || this.isFirst(entry)),
    )
  }

  private isFirst(entry: Entry) {
    return !!this.history.of(entry.view)[0]?.leadsTo(entry)
  }

  private build(entry: Entry, screen: Screen) {
    const layer = this.history.covers(entry.view) ? topLayer() : SCREENS
    try {
      return new LiveScreen(entry, screen, layer)
    } catch (error) {
      if (!this.substitute) throw error
      reportCaught(error, `${entry.name} cannot be opened`)
      return new LiveScreen(entry, this.substitute, layer)
    }
  }

  private finishArrival() {
    this.arrival?.left?.call('left')
    this.arrival = undefined
    for (const screen of [...this.views.values()].flat()) {
      if (screen.place === 'leaving') this.keepOrEnd(screen)
    }
    this.endKept()
  }

  private keepOrEnd(screen: LiveScreen) {
    const visit = this.history.has(screen.entry) ? screen.entry : this.earlierVisit(screen)
    if (!screen.entry.state.cache || !visit) return this.end(screen)
    screen.entry = visit
    screen.place = 'kept'
    screen.keptAt = ++this.timesKept
  }

  /** One that has lost its screen to the visit that ends now, and gets it back. */
  private earlierVisit({ entry }: LiveScreen) {
    const screens = this.screensOf(entry.view)
    return this.history
      .of(entry.view)
      .findLast((earlier) => earlier.leadsTo(entry) && !screens.some((other) => other.entry === earlier))
  }

  private end(screen: LiveScreen) {
    const screens = this.screensOf(screen.entry.view) as LiveScreen[]
    screens.splice(screens.indexOf(screen), 1)
    screen.call('end')
  }

  /** The view that is filled, and the tabs that another tab hides. A flow's last screen stays until its window is gone. */
  private isOutOfSight(view: string, filled: string) {
    if (view === filled) return true
    if (this.history.covers(filled)) return false
    return !this.history.covers(view) || !this.hosts.has(view)
  }

  private vacate(view: string) {
    for (const screen of this.screensOf(view)) if (screen.place === 'shown') screen.place = 'leaving'
  }
}
