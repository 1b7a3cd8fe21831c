/** The page's own database: it has room for years of records, and for a key that scripts can use but not read. */
export interface Database {
  get(key: string): Promise<unknown>
  /** Fulfilled when the value is safe. Rejects when it is not, for instance because nothing more fits. */
  set(key: string, value: unknown): Promise<void>
  /** Answers what is kept there, and keeps the value first where nothing is: one step, also for two open windows. */
  getOrSet<T>(key: string, value: T): Promise<T>
  /** All of them or, when the app is ended meanwhile, none. */
  remove(keys: string[]): Promise<void>
  keys(): Promise<string[]>
}

// The name is older than what else it holds now. A second store would need a new version of the database, and
// that one waits until every window with an earlier version of the app is closed.
const STORE = 'keys'

const indexed: Database = {
  get: (key) => ask('readonly', (store) => store.get(key)),
  set: (key, value) => ask('readwrite', (store) => store.put(value, key)).then(() => {}),
  getOrSet: (key, value) =>
    ask('readwrite', (store) => {
      const found = store.get(key)
      found.onsuccess = () => found.result ?? store.put(value, key)
      return found
    }).then((found) => (found as typeof value | undefined) ?? value),
  remove: (keys) => ask('readwrite', (store) => keys.map((key) => store.delete(key)).at(-1)).then(() => {}),
  keys: async () => (await ask('readonly', (store) => store.getAllKeys())) as string[],
}

let opening: Promise<IDBDatabase> | undefined

function open() {
  opening ??= new Promise((resolve, reject) => {
    const request = indexedDB.open('tarnwick', 1)
    request.onupgradeneeded = () => request.result.createObjectStore(STORE)
    request.onerror = () => reject(request.error!)
    request.onsuccess = () => resolve(request.result)
  })
  opening.catch(() => (opening = undefined))
  return opening
}

async function begin(mode: IDBTransactionMode) {
  try {
    return (await open()).transaction(STORE, mode)
  } catch {
    // Phones close it under an app that has been away for long.
    opening = undefined
    return (await open()).transaction(STORE, mode)
  }
}

async function ask<T>(
  mode: IDBTransactionMode,
  question: (store: IDBObjectStore) => IDBRequest<T> | undefined,
) {
  const transaction = await begin(mode)
  return new Promise<T | undefined>((resolve, reject) => {
    const answer = question(transaction.objectStore(STORE))
    // What is written counts only when it is safe.
    if (mode === 'readonly' && answer) answer.onsuccess = () => resolve(answer.result)
    else transaction.oncomplete = () => resolve(answer?.result)
    transaction.onabort = () => reject(transaction.error ?? new Error('The database has given up'))
  })
}

// Stands in where there is no page, as in tests: values last as long as the run.
const values = new Map<string, unknown>()
const memory: Database = {
  get: async (key) => values.get(key),
  set: async (key, value) => void values.set(key, value),
  async getOrSet(key, value) {
    if (!values.has(key)) values.set(key, value)
    return values.get(key) as typeof value
  },
  remove: async (keys) => keys.forEach((key) => values.delete(key)),
  keys: async () => [...values.keys()],
}

export const database: Database = globalThis.indexedDB ? indexed : memory
