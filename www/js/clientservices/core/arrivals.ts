type Id = string | number

export interface ArrivalOptions<Entry> {
  /** Leaves out what this list does not show. */
  isShown?(entry: Entry): boolean
  /** Grows with each change of an entry, where the server counts them. */
  versionOf?(entry: Entry): number
}

/** Times are those of a clock that counts questions and changes, to tell which came first. */
interface Note {
  /** When the server was first asked for it, or when it arrived by itself. */
  arrivedAt: number
  /** When it was changed here, or this version asked for. */
  changedAt: number
  /** Came in a page: between two such entries, nothing is missing. */
  isFetched: boolean
}

interface Removal<Entry> {
  isIt(entry: Entry): boolean
  at: number
}

/** Longer than any reply is on its way. */
const REMEMBERED = 2 * 60_000

/** A number and its text are the same. */
export const keyOf = ({ id }: { id: Id }) => String(id)

/** Decides which entries come into a list, and in which version, however late or often they arrive. */
export class Arrivals<Entry extends { id: Id }> {
  private clock = 0
  private readonly notes = new Map<string, Note>()
  private removals: readonly Removal<Entry>[] = []
  private readonly options: ArrivalOptions<Entry>

  constructor(options: ArrivalOptions<Entry>) {
    this.options = options
  }

  now() {
    return ++this.clock
  }

  /** Answers each entry once, in the version to show. */
  accept(arrived: readonly Entry[], entries: readonly Entry[], askedAt: number, isFetched = false): Entry[] {
    const { isShown = () => true } = this.options
    this.removals = this.removals.filter(({ at }) => Date.now() - at < REMEMBERED)
    const known = new Map(entries.map((entry) => [keyOf(entry), entry]))
    const accepted = new Map<string, Entry>()
    for (const entry of arrived) {
      if (!isShown(entry) || this.removals.some(({ isIt }) => isIt(entry))) continue
      const key = keyOf(entry)
      const other = accepted.get(key) ?? known.get(key)
      const isNews = !other || this.isNewer(entry, other, askedAt)
      accepted.set(key, isNews ? entry : other)
      const note = other ? this.noteOf(other) : { arrivedAt: askedAt, changedAt: askedAt, isFetched }
      const changedAt = isNews ? askedAt : note.changedAt
      this.notes.set(key, { ...note, changedAt, isFetched: isFetched || note.isFetched })
    }
    return [...accepted.values()]
  }

  isFetched(entry: Entry) {
    return this.noteOf(entry).isFetched
  }

  /** A page that was asked for at that time cannot hold it. */
  cameAfter(askedAt: number, entry: Entry) {
    return this.noteOf(entry).arrivedAt > askedAt
  }

  noteChange(entry: Entry) {
    this.notes.set(keyOf(entry), { ...this.noteOf(entry), changedAt: this.now() })
  }

  /** Keeps it out for a while. The returned function lets it in again. */
  keepOut(isIt: (entry: Entry) => boolean) {
    const removal = { isIt, at: Date.now() }
    this.removals = [...this.removals, removal]
    return () => {
      this.removals = this.removals.filter((other) => other !== removal)
    }
  }

  forgetAllBut(entries: readonly Entry[]) {
    const keys = new Set(entries.map(keyOf))
    for (const key of this.notes.keys()) if (!keys.has(key)) this.notes.delete(key)
  }

  private isNewer(entry: Entry, known: Entry, askedAt: number) {
    const { versionOf = () => 0 } = this.options
    const difference = versionOf(entry) - versionOf(known)
    return difference > 0 || (difference === 0 && askedAt >= this.noteOf(known).changedAt)
  }

  private noteOf(entry: Entry): Note {
    return this.notes.get(keyOf(entry)) ?? { arrivedAt: 0, changedAt: 0, isFetched: false }
  }
}
