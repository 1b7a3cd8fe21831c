/** The page's own store, for what is no secret. */
export interface PlainStore {
  get(key: string): string | undefined
  /** Answers whether the value is stored: the store may be full. */
  set(key: string, value: string): boolean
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
  keys: () => Array.from({ length: area().length }, (_, index) => area().key(index)!),
  clear: () => area().clear(),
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
