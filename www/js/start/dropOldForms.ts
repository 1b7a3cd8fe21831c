import { StorageService } from '../clientservices/core/storageService.ts'
import { service } from '../foundation/reactive.ts'

const KEY = 'recordsVersion'

/**
 * The keys of the records that have changed their form, by the version that changed it; the store says of which
 * version its records are, and nothing for the first one. Only for what the server has as well: never the token,
 * the account with its passcode, or what waits to be sent.
 */
const CHANGES: readonly (readonly string[])[] = []

/** Before the records are read. */
export async function dropOldForms(changes = CHANGES) {
  if (changes.length === 0) return
  const storage = service(StorageService)
  const version = Number((await storage.getItemAsync(KEY)) ?? 0)
  if (version === changes.length) return
  await Promise.all(
    changes
      .slice(version)
      .flat()
      .map((key) => storage.removeItemAsync(key)),
  )
  await storage.setItemAsync(KEY, String(changes.length))
}
