import { AccountService } from '../clientservices/account/accountService.ts'
import { StorageService } from '../clientservices/core/storageService.ts'
import { service } from '../foundation/reactive.ts'
import { readCache } from './readCache.ts'

/** Fulfilled when every service holds what the last run has stored. A first run holds nothing. */
export async function readStore() {
  const storage = service(StorageService)
  await storage.initialize()
  storage.trackInit()
  const isFirstRun = await storage.checkForFirstRun().catch(() => true)
  await (isFirstRun ? wipeEarlierInstall() : readCache())
  storage.stopTracking()
  await new Promise<void>((resolve) => storage.onceInitialized(resolve))

  const account = service(AccountService)
  account.setupAccountTimezone(account.getUserTimeZone())
}

/** What cannot be wiped now is wiped at the next start: until then every start counts as the first. */
async function wipeEarlierInstall() {
  const storage = service(StorageService)
  try {
    await storage.clear()
    storage.setFirstRun()
  } catch {
    // The storage has told of it.
  }
}
