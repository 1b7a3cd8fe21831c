import { reportCaught } from '../../foundation/errors.ts'
import { service } from '../../foundation/reactive.ts'
import { StorageService } from './storageService.ts'

/** What was kept under the key. A record that cannot be read counts as missing: the start goes on. */
export async function storedRecord<T>(key: string): Promise<T | undefined> {
  try {
    const text = await service(StorageService).getItemAsync(key)
    // Earlier versions also stored that there was none.
    return text ? ((JSON.parse(text) ?? undefined) as T | undefined) : undefined
  } catch (error) {
    reportCaught(error, `The stored ${key} cannot be read`)
    return undefined
  }
}
