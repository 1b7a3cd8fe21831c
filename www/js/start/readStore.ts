import { LocaleService } from '../clientservices/account/localeService.ts'
import { StorageService } from '../clientservices/core/storageService.ts'
import { DeviceSecurityService } from '../clientservices/memberSession/deviceSecurityService.ts'
import { dueWipe, wipeStore } from '../clientservices/memberSession/wipeStore.ts'
import { service } from '../foundation/reactive.ts'
import { readCache } from './readCache.ts'

/** Fulfilled when every service holds what the last run has stored. */
export async function readStore() {
  const storage = service(StorageService)
  await storage.initialize()
  storage.trackInit()
  await readOrWipe()
  storage.letRead()
  storage.stopTracking()
  await new Promise<void>((resolve) => storage.onceInitialized(resolve))

  service(LocaleService).applyPreferences()
  // Without a network no user context comes that would ask, and the screens would be counted.
  await service(DeviceSecurityService).checkSecureStorage()
}

async function readOrWipe() {
  const storage = service(StorageService)
  const due = dueWipe()
  if (await storage.checkForFirstRun().catch(() => true)) {
    // An earlier install may have left something. Until it is wiped, every start counts as the first.
    if (await wipeStore('all')) storage.setFirstRun()
  } else if (due) await wipeStore(due)
  else await readCache()
}
