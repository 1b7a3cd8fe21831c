import { reportCaught } from '../../foundation/errors.ts'
import { service } from '../../foundation/reactive.ts'
import { StorageService } from './storageService.ts'

/** What was kept under the key. A record that cannot be read counts as missing: the start goes on. */
export async function storedRecord<T>(key: string): Promise<T | undefined> {
  try {
    return parsedRecord<T>(key, await service(StorageService).getItemAsync(key))
  } catch (error) {
    reportCaught(error, `The stored ${key} cannot be read`)
    return undefined
  }
}

/** A text that is no record any more counts as missing too. */
export function parsedRecord<T>(key: string, text: string | undefined): T | undefined {
  try {
    // Earlier versions also stored that there was none.
    return text ? ((JSON.parse(text) ?? undefined) as T | undefined) : undefined
  } catch {
    // Not the error itself: it quotes the text.
    reportCaught(new Error('Not JSON'), `The stored ${key} is damaged`)
    return undefined
  }
}
