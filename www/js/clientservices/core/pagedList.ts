import { markRaw, toRaw } from 'vue'
import { Reactive } from '../../foundation/reactive.ts'
import { reportUnlessHttp } from './httpReply.ts'
import { Arrivals, keyOf, type ArrivalOptions } from './arrivals.ts'

/** Where a page begins. A server that counts its pages goes by the number, another one by the entry. */
export interface PagePlace<Entry> {
  /** 0 for the first page. */
  number: number
  /** The last entry of the page before. */
  after?: Entry
}

export interface PagedListOptions<Entry> extends ArrivalOptions<Entry> {
  /** Answers a page in the server's order. Only an empty one is the end. */
  load(place: PagePlace<Entry>): Promise<readonly Entry[]>
  /** Where the server can tell: what is newer than this entry. */
  loadNewer?(newest: Entry): Promise<readonly Entry[]>
  pageSize?: number
  /** Without one, pages follow each other as they come, and what arrives by itself stands on top. */
  order?(one: Entry, other: Entry): number
}

/** In one go. */
const MOST_PAGES = 5

/**
 * A long list from the server, as far as it is loaded. Pages, frames, polls and replies to sending all take one
 * way in: nothing shows twice, the newer version of an entry wins, and what was removed does not come back.
 */
export class PagedList<Entry extends { id: string | number }> extends Reactive {
  entries: Entry[] = []
  isLoading = false
  /** The last page that was asked for did not come. */
  hasFailed = false
  /** A first page has come: a list without entries is really empty. */
  hasLoaded = false
  isAtEnd = false

  private readonly options: PagedListOptions<Entry>
  private readonly pageSize: number
  private readonly arrivals: Arrivals<Entry>
  private next: PagePlace<Entry> = { number: 0 }
  /** By so many entries the server's pages have moved up. */
  private removedCount = 0
  /** Another one whenever the list begins anew: what was asked for before counts for nothing. */
  private beginning = 0
  /** The pages that are on their way. */
  private loading?: Promise<void>

  constructor(options: PagedListOptions<Entry>) {
    super()
    this.options = markRaw(options)
    this.pageSize = options.pageSize ?? 25
    this.arrivals = markRaw(new Arrivals(options))
  }

  /** Does nothing during a load. Rejects when the page does not come; the next call asks for it again. */
  async loadMore(): Promise<void> {
    if (!this.isLoading && !this.isAtEnd) await (this.loading = this.loadPages())
  }

  /**
   * From the first page on, also during a load. What is shown stays until that page is there, and for good where it is
   * not wanted any more by then.
   */
  async reload(isWanted = () => true): Promise<void> {
    this.beginning++
    await (this.loading = this.loadPages(isWanted))
  }

  /** Empties the list at once, for another order or at a sign-out. */
  clear() {
    this.beginAnew([], { number: 0 })
    this.hasLoaded = false
  }

  find(id: Entry['id']): Entry | undefined {
    return this.entries.find((entry) => keyOf(entry) === String(id))
  }

  /** What arrives by itself: frames, and replies to sending. Answers those that are new here. */
  take(arrived: readonly Entry[]): Entry[] {
    const before = toRaw(this.entries)
    const entries = this.arrivals.accept(arrived, before, this.arrivals.now())
    this.show([...notIn(before, entries), ...renewed(before, entries)])
    return notIn(before, this.entries)
  }

  /** Shows a change at once. The returned function takes it back, should the server refuse. */
  change(id: Entry['id'], changes: Partial<Entry>): () => void {
    const entry = this.find(id)
    if (!entry) return () => {}
    const names = Object.keys(changes) as (keyof Entry)[]
    const before = Object.fromEntries(names.map((name) => [name, entry[name]])) as Partial<Entry>
    Object.assign(entry, changes)
    this.arrivals.noteChange(entry)
    return () => void this.change(id, before)
  }

  /**
   * For what is deleted, reported or muted. What of it is still on its way here stays out, too. The returned
   * function takes it back, should the server refuse.
   */
  remove(isIt: (entry: Entry) => boolean): () => void {
    const before = toRaw(this.entries)
    const letIn = this.arrivals.keepOut(isIt)
    this.entries = before.filter((entry) => !isIt(entry))
    const count = before.length - this.entries.length
    this.removedCount += count
    if (count > 0 && this.hasLoaded && this.entries.length < this.pageSize) this.loadOn()
    return () => {
      letIn()
      const entries = [...toRaw(this.entries)]
      before.forEach((entry, index) => {
        if (isIt(entry) && !this.find(entry.id)) entries.splice(index, 0, entry)
      })
      this.show(entries)
    }
  }

  /**
   * After an absence: fetches until new entries meet those that are known, and shows them in one change. Where
   * too many were missed, the list begins anew. Answers those that are new here.
   */
  async catchUp(): Promise<Entry[]> {
    // What was asked for earlier may be too old.
    await this.loading?.catch(() => {})
    const before = toRaw(this.entries)
    await this.fetchMissed()
    return notIn(before, this.entries)
  }

  /** The newest entries, none left out, such as the page that comes with a user context. */
  takeNewest(newest: readonly Entry[], askedAt = this.arrivals.now()) {
    const known = toRaw(this.entries)
    const keys = new Set(newest.map(keyOf))
    const meeting = known.findLastIndex((entry) => keys.has(keyOf(entry)) && this.arrivals.isFetched(entry))
    const missing = notIn(newest, meeting < 0 ? known : known.slice(0, meeting))
    const later = missing.filter((entry) => this.arrivals.cameAfter(askedAt, entry))
    const entries = [...later, ...this.arrivals.accept(newest, known, askedAt, true)]
    // Where they end with one that was not known, they reach past what is known: all after the meeting is gone.
    if (meeting < 0 || notIn(known, entries.slice(-1)).length > 0) {
      const number = Math.floor(newest.length / this.pageSize)
      return this.beginAnew(entries, { number, after: newest.at(-1) })
    }
    // The others were deleted meanwhile.
    this.removedCount += missing.length - later.length
    this.show([...entries, ...notIn(entries, known.slice(meeting + 1))])
  }

  /** A list that is too short to scroll would never ask for its next page. */
  private loadOn() {
    this.loadMore().catch((error: unknown) => reportUnlessHttp(error, 'A list cannot be loaded on'))
  }

  private async fetchMissed() {
    const { beginning } = this
    const askedAt = this.arrivals.now()
    const newest = toRaw(this.entries).find((entry) => this.arrivals.isFetched(entry))
    if (!newest) return this.reload()

    const newer = await this.options.loadNewer?.(newest)
    if (beginning !== this.beginning) return
    // As many as a page holds may not be all.
    const isAll = newer && newer.length < this.pageSize && this.find(newest.id)
    if (isAll) return this.takeNewest([...newer, newest], askedAt)

    const missed: Entry[] = []
    for (let number = 0; number < MOST_PAGES; number++) {
      const page = await this.options.load({ number, after: missed.at(-1) })
      if (beginning !== this.beginning) return
      missed.push(...page)
      if (page.length === 0 || page.some((entry) => this.arrivals.isFetched(entry))) break
    }
    this.takeNewest(missed, askedAt)
  }

  /** One page, and further ones as long as they add nothing to see or the list is shorter than a page. */
  private async loadPages(isReloadWanted?: () => boolean) {
    const { beginning } = this
    this.isLoading = true
    this.hasFailed = false
    try {
      for (let pages = 0; pages < MOST_PAGES; pages++) {
        const isFirst = !!isReloadWanted && pages === 0
        const place = isFirst ? { number: 0 } : this.nextPlace()
        const askedAt = this.arrivals.now()
        const page = await this.options.load(place)
        if (beginning !== this.beginning || (isFirst && !isReloadWanted())) return

        const shownCount = isFirst ? 0 : this.entries.length
        if (isFirst) this.beginWith(page, askedAt)
        else this.append(page, askedAt)
        this.next = { number: place.number + 1, after: page.at(-1) ?? place.after }
        this.hasLoaded = true
        this.isAtEnd = page.length === 0
        if (this.isAtEnd || this.entries.length >= Math.max(shownCount + 1, this.pageSize)) return
      }
    } catch (error) {
      if (beginning !== this.beginning) return
      this.hasFailed = true
      throw error
    } finally {
      if (beginning === this.beginning) this.isLoading = false
    }
  }

  /** After a removal all has moved up: a server that counts pages is asked for the last one again. */
  private nextPlace() {
    const { number, after } = this.next
    this.next = { number: Math.max(0, number - Math.ceil(this.removedCount / this.pageSize)), after }
    this.removedCount = 0
    return this.next
  }

  private append(page: readonly Entry[], askedAt: number) {
    const known = toRaw(this.entries)
    const entries = this.arrivals.accept(page, known, askedAt, true)
    this.show([...renewed(known, entries), ...notIn(known, entries)])
  }

  private beginWith(page: readonly Entry[], askedAt: number) {
    const known = toRaw(this.entries)
    const later = notIn(page, known).filter((entry) => this.arrivals.cameAfter(askedAt, entry))
    this.replace([...later, ...this.arrivals.accept(page, known, askedAt, true)])
  }

  private beginAnew(entries: Entry[], next: PagePlace<Entry>) {
    this.beginning++
    this.next = next
    this.removedCount = 0
    Object.assign(this, { isLoading: false, hasFailed: false, hasLoaded: true, isAtEnd: false })
    this.replace(entries)
  }

  private replace(entries: Entry[]) {
    this.show(entries)
    this.arrivals.forgetAllBut(entries)
  }

  private show(entries: Entry[]) {
    this.entries = this.options.order ? entries.sort(this.options.order) : entries
  }
}

function notIn<Entry extends { id: string | number }>(known: readonly Entry[], entries: readonly Entry[]) {
  const keys = new Set(known.map(keyOf))
  return entries.filter((entry) => !keys.has(keyOf(entry)))
}

/** In their places, each in the version of the second list where that has one. */
function renewed<Entry extends { id: string | number }>(
  entries: readonly Entry[],
  versions: readonly Entry[],
) {
  const newer = new Map(versions.map((entry) => [keyOf(entry), entry]))
  return entries.map((entry) => newer.get(keyOf(entry)) ?? entry)
}
