import type { PlainKey } from './plainKeys.ts'

/** A key is declared with whom it belongs to; the encrypted store and the marks have prefixes of their own. */
type Key = PlainKey | `${'tarnwick' | 'mark'}.${string}`

/** The page's own store, for what is no secret. */
export interface PlainStore {
  get(key: Key): string | undefined
  /** Answers whether the value is stored: the store may be full. */
  set(key: Key, value: string): boolean
  remove(key: string): void
  keys(): string[]
  clear(): void
}

export const plainStore: PlainStore = {
  get: (key) => area().getItem(key) ?? undefined,
  set(key, value) {
    try {
      area().setItem(key, value)
      return true
    } catch {
      return false
    }
  },
  remove: (key) => area().removeItem(key),
  keys: () =>
    Array.from({ length: area().length }, (_, index) => area().key(index)!).filter(
      (key) => !key.startsWith(MARK),
    ),
  clear: () => area().clear(),
}

const MARK = 'mark.' as const

/** What the app notes of its own runs, for the next one and for other tabs. No wipe touches it. */
export const marks = {
  get: (name: string) => plainStore.get(`${MARK}${name}`),
  set: (name: string, value: string) => plainStore.set(`${MARK}${name}`, value),
  remove: (name: string) => plainStore.remove(MARK + name),
  /** Another tab of the browser has set or removed one. */
  onChangeElsewhere(listener: () => void) {
    globalThis.addEventListener?.('storage', ({ key }) => {
      if (key === null || key.startsWith(MARK)) listener()
    })
  },
}

function area(): Storage {
  try {
    return globalThis.localStorage ?? memory
  } catch {
    return memory
  }
}

// Stands in where the page may not store anything: values last as long as the run.
const values = new Map<string, string>()
const memory: Storage = {
  getItem: (key) => values.get(key) ?? null,
  setItem: (key, value) => void values.set(key, value),
  removeItem: (key) => void values.delete(key),
  clear: () => values.clear(),
  key: (index) => [...values.keys()][index] ?? null,
  get length() {
    return values.size
  },
}
