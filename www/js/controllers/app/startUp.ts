import { AccountService } from '../../clientservices/accountService.ts'
import { AnalyticsService } from '../../clientservices/analyticsService.ts'
import { Environment } from '../../clientservices/environmentService.ts'
import { GeneralService } from '../../clientservices/generalService.ts'
import { MediaService } from '../../clientservices/mediaService.ts'
import { NotificationService } from '../../clientservices/notificationService.ts'
import { RouterService } from '../../clientservices/routerService.ts'
import { StorageService } from '../../clientservices/storageService.ts'
import { TokenService } from '../../clientservices/tokenService.ts'
import { service } from '../../foundation/reactive.ts'
import { splashScreen } from '../../platform/splashScreen.ts'
import { retrieveMeditations } from './afterUserContext.ts'
import { checkLocalePreference } from './checkLocalePreference.ts'
import { PageAccessibility } from './pageAccessibility.ts'
import { PasscodeLock } from './passcodeLock.ts'
import { readCache } from './readCache.ts'
import { retrieveUserContext } from './userContext.ts'

/**
 * From the first line of the app to a screen that can be used, with what the last run knew of the member.
 * What the screen can do without comes after it.
 */
export async function startUp(openFirstScreen: (address?: string) => Promise<void>) {
  await openStore()
  const account = service(AccountService)
  account.setupAccountTimezone(account.getUserTimeZone())
  await checkLocalePreference()
  void retrieveUserContext()
  await service(PasscodeLock).showPasscodeModal()
  await openFirstScreen(service(TokenService).hasToken() ? undefined : '/app/login')
  splashScreen.hide()
  service(GeneralService).retrieveLastActiveTime()
  void service(PageAccessibility).update()
  if (service(TokenService).hasToken()) void retrieveMeditations()
  startAnalytics()
  service(NotificationService).handleAppStartedFromReminder()
  service(NotificationService).attachReminderActivatedListener()
  service(MediaService).initStorageLocation()
}

/** Fulfilled when every service holds what it had stored. */
async function openStore() {
  const storage = service(StorageService)
  await storage.initialize()
  storage.trackInit()
  if (await storage.checkForFirstRun()) await wipeEarlierInstall()
  else await readCache()
  storage.stopTracking()
  await new Promise<void>((resolve) => storage.onceInitialized(resolve))
}

/** What cannot be wiped now is wiped at the next start: until then this one counts as the first. */
async function wipeEarlierInstall() {
  const storage = service(StorageService)
  try {
    await storage.clear()
    storage.setFirstRun()
  } catch {
    // The storage has told of it.
  }
}

function startAnalytics() {
  const environment = service(Environment)
  const messagingKey = environment.isAndroid()
    ? environment.getBrazeAndroidAPIKey()
    : environment.getBrazeIOSAPIKey()
  const firstPage = service(RouterService).current?.address ?? ''
  service(AnalyticsService).initialize(
    environment.getGATrackingCode(),
    environment.getAppVersion(),
    firstPage,
    messagingKey,
  )
}
