import { on } from '../../foundation/events.ts'
import type { Entry } from '../../router/entry.ts'

/** On which visits of this tab a draft was read or written: their screens, and windows over them, may still show it. */
export class DraftVisits {
  private readonly visits = new Map<string, Set<Entry>>()
  private current?: Entry

  constructor() {
    // Before the new screen is built.
    on('event:screenChanged', ({ target }) => (this.current = target))
  }

  note(place: string) {
    if (this.current) this.visits.set(place, (this.visits.get(place) ?? new Set()).add(this.current))
  }

  /** A kept screen may show a later visit of the same address. */
  addressesOf(places: readonly string[]) {
    return places.flatMap((place) => [...(this.visits.get(place) ?? [])].map(({ address }) => address))
  }

  clear() {
    this.visits.clear()
  }
}
