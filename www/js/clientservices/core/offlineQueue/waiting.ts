import type { Outcome } from './offlineQueue.ts'

/** An entry of an offline queue, and how it has fared. */
export interface Waiting<Entry> {
  readonly entry: Entry
  /** The ids of what it is about. */
  readonly about: readonly string[]
  /** Its text in the store, once it is safe there. */
  storedAs?: string
  /** Until it has waited for the network: shared by those that were added together. */
  newBatch?: symbol
  /** The server may know of it, though no answer has come. */
  wasSent?: boolean
  /** How often the server has failed over it in this run. */
  failures: number
  /** The others do not wait for it any more. */
  isAside?: boolean
  /** Aside, but to be tried once more. */
  isDue?: boolean
  /** The server has failed over it in an earlier run too. */
  isSuspect?: boolean
  /** The member has heard that it is kept. */
  isTold?: boolean
  /** Nobody waits any more for an entry of an earlier run. */
  tell?: (outcome: Outcome) => void
}

/** All but those that have stepped aside, and what came later about the same things. */
export function inLine<Item extends Waiting<unknown>>(items: readonly Item[]): Item[] {
  const heldUp = new Set<string>()
  return items.filter(({ isAside, about }) => {
    const isFree = !isAside && !about.some((thing) => heldUp.has(thing))
    if (!isFree) for (const thing of about) heldUp.add(thing)
    return isFree
  })
}

/** Those that the server has failed over in an earlier run start aside. */
export function stepAsideAgain(items: readonly Waiting<unknown>[], things: readonly string[]) {
  const left = new Set(things)
  for (const item of items) {
    if (!item.about.some((thing) => left.has(thing))) continue
    item.isAside = item.isDue = item.isSuspect = true
    // Later ones about the same thing were never tried.
    for (const thing of item.about) left.delete(thing)
  }
}
