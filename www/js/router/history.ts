import { shallowRef } from 'vue'
import type { Entry } from './entry.ts'

/** Where the member has been: the entries of each view, and for each entry the one that it was opened from. */
export class History<Name extends string = string> {
  private readonly shown = shallowRef<Entry<Name>>()
  private readonly lists = new Map<string, readonly Entry<Name>[]>()
  private readonly coveringViews: readonly string[]

  /** Covering views lie above the tabs for a while; leaving them for a tab leaves no trace of them. */
  constructor(coveringViews: readonly string[]) {
    this.coveringViews = coveringViews
  }

  get current() {
    return this.shown.value
  }

  /** The entries of a view, oldest first. */
  of(view: string) {
    return this.lists.get(view) ?? []
  }

  has(entry: Entry<Name>) {
    return this.of(entry.view).includes(entry)
  }

  covers(view: string) {
    return this.coveringViews.includes(view)
  }

  /** Where the way back leads; seen from a tab, flows that cover the tabs do not count. */
  previous(view = this.current?.view) {
    return view && this.covers(view) ? this.current?.from : this.beneath()
  }

  /** The previous entry of a tab. */
  beneath() {
    let entry = this.current?.from
    while (entry && this.covers(entry.view)) entry = entry.from
    return entry
  }

  stepsBack(steps: number) {
    let entry = this.previous()
    for (let step = 1; step < steps && entry?.from; step++) entry = entry.from
    return entry
  }

  enter(entry: Entry<Name>) {
    const left = this.current
    const endsFlow = left && this.covers(left.view) && !this.covers(entry.view)
    entry.from = endsFlow || left?.isLeftOut ? this.previous(entry.view) : left
    if (endsFlow) for (const view of this.coveringViews) this.lists.delete(view)
    this.lists.set(entry.view, [...this.of(entry.view), entry])
    this.shown.value = entry
  }

  /** What was opened after the entry is forgotten. */
  returnTo(entry: Entry<Name>) {
    const list = this.of(entry.view)
    const since = [...this.openedSince(entry), ...list.slice(list.indexOf(entry) + 1 || list.length)]
    for (const [view, entries] of this.lists) {
      this.lists.set(
        view,
        entries.filter((other) => !since.includes(other)),
      )
    }
    if (!this.has(entry)) this.lists.set(entry.view, [...this.of(entry.view), entry])
    this.shown.value = entry
  }

  /** The way back leads past the current entry from now on, although its screen still shows. */
  leaveOut() {
    const { current } = this
    if (!current) return
    current.isLeftOut = true
    this.lists.set(
      current.view,
      this.of(current.view).filter((entry) => entry !== current),
    )
  }

  /** Makes the current entry the root of its view, or of everything. */
  clear(view?: string) {
    const { current } = this
    for (const name of view ? [view] : [...this.lists.keys()]) this.lists.delete(name)
    if (!current || (view && view !== current.view)) return
    current.from = undefined
    current.isLeftOut = false
    this.lists.set(current.view, [current])
  }

  private openedSince(entry: Entry<Name>) {
    const since: Entry<Name>[] = []
    let later = this.current
    while (later && later !== entry) {
      since.push(later)
      later = later.from
    }
    // Not on the way back: only the current screen is left.
    return later ? since : since.slice(0, 1)
  }
}
