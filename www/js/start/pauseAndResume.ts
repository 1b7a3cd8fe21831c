import { watch } from 'vue'
import { AccountService } from '../clientservices/account/accountService.ts'
import { LocaleService } from '../clientservices/account/localeService.ts'
import { Environment } from '../clientservices/core/environmentService.ts'
import { GeneralService } from '../clientservices/core/generalService.ts'
import { OfflineQueues } from '../clientservices/core/offlineQueue/offlineQueues.ts'
import { StorageService } from '../clientservices/core/storageService.ts'
import { BackgroundFilm } from '../clientservices/media/backgroundFilm.ts'
import { DeviceSecurityService } from '../clientservices/memberSession/deviceSecurityService.ts'
import { DeviceService } from '../clientservices/memberSession/deviceService.ts'
import { PasscodeLock } from '../clientservices/memberSession/passcodeLock.ts'
import { retrieveUserContext } from '../clientservices/memberSession/retrieveUserContext.ts'
import { UserContextService } from '../clientservices/memberSession/userContextService.ts'
import { LinksService } from '../clientservices/shell/linksService.ts'
import { Notices } from '../controllers/shell/notices.ts'
import { PageAccessibility } from '../controllers/shell/pageAccessibility.ts'
import { broadcast, on } from '../foundation/events.ts'
import { service } from '../foundation/reactive.ts'
import { lifecycle } from '../platform/lifecycle.ts'
import { importHealthData } from './afterUserContext.ts'
import { openVoiceShortcut } from './openVoiceShortcut.ts'

const QUEUES_START_AFTER = 100
const LINKS_ARRIVE_WITHIN = 500

export function followPauses() {
  lifecycle.onPause(() => {
    broadcast('event:appPaused')
    service(BackgroundFilm).pauseVideo()
    service(DeviceService)
      .setOffline()
      .catch(() => {})
  })
  lifecycle.onResume(() => {
    // The phone may have come to another time zone: before the screens look at the time again.
    if (service(StorageService).isInitComplete()) service(LocaleService).applyPreferences()
    broadcast('event:appResumed')
    resumeApp()
  })
  on('event:webResume', resumeApp)
}

/** Refreshes what may have grown old while the app was in the background. */
function resumeApp() {
  // Android resumes the app before it has started.
  if (!service(StorageService).isInitComplete()) return
  const account = service(AccountService)
  const lock = service(PasscodeLock)

  void lock.showPasscodeModal()
  void service(PageAccessibility).update()
  if (account.isLoggedIn()) service(GeneralService).retrieveLastActiveTime()
  setTimeout(retrieveWhenSent, QUEUES_START_AFTER)
  importHealthData()
  void openVoiceShortcut()
  setTimeout(() => void service(LinksService).handleDeepLinks(), LINKS_ARRIVE_WITHIN)
  service(BackgroundFilm).playVideo()
  void service(Environment).checkOnlineStatus()
  lock.whenOpen(() => service(Notices).checkForSystemNotification())
  // The lock screen may have been removed while nobody could ask the server.
  if (!service(Environment).isOnline() && account.isLoggedIn())
    void service(DeviceSecurityService).checkSecureStorage()
}

let stopWaiting = () => {}

/** Not before the member's changes have reached the server: its copy would overwrite them. */
function retrieveWhenSent() {
  // One fetch is enough, however often the app was opened meanwhile.
  stopWaiting()

  // The queues themselves wait for the first user context of a run, and survive it.
  const isDue = () =>
    service(Environment).isOnline() &&
    (!service(UserContextService).retrievedUserContext || service(OfflineQueues).isSent)
  if (isDue()) void retrieveUserContext()
  else stopWaiting = watch(isDue, () => void retrieveUserContext(), { once: true })
}
