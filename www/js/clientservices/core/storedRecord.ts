import { reportCaught } from '../../foundation/errors.ts'
import { service } from '../../foundation/reactive.ts'
import { StorageService } from './storageService.ts'

/**
 * What was kept under the key. What cannot be read, or has not the form of the example as far as that goes,
 * counts as missing: the start goes on without it.
 */
export async function storedRecord<T>(key: string, example?: T): Promise<T | undefined> {
  return parsedRecord(key, await storedText(key), example)
}

export function storedText(key: string): Promise<string | undefined> {
  return service(StorageService)
    .getItemAsync(key)
    .catch((error: unknown) => {
      reportCaught(error, `The stored ${key} cannot be read`)
      return undefined
    })
}

export function parsedRecord<T>(key: string, text?: string, example?: T): T | undefined {
  // Earlier versions also stored that there was none.
  if (!text || text === 'null') return undefined
  try {
    const record: unknown = JSON.parse(text)
    if (hasForm(record, example)) return record as T
  } catch {
    // The error itself quotes what the member wrote.
  }
  reportCaught(new Error(`The stored ${key} has a wrong form`))
  return undefined
}

/** `{ paths: [] }` asks for a record with a list of that name, without gaps, whatever else it holds. */
export function hasForm(value: unknown, example: unknown): boolean {
  if (example === undefined || example === null) return true
  if (Array.isArray(example)) return Array.isArray(value) && !value.includes(null)
  if (typeof example !== 'object') return typeof value === typeof example
  if (typeof value !== 'object' || value === null || Array.isArray(value)) return false
  return Object.entries(example).every(([name, part]) =>
    hasForm((value as typeof example)[name as never], part),
  )
}
