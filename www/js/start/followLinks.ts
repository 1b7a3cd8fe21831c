import { watch } from 'vue'
import { AppointmentsService } from '../clientservices/careTeam/appointmentsService.ts'
import { NotificationService } from '../clientservices/core/notificationService.ts'
import { PushService } from '../clientservices/core/pushService.ts'
import { PasscodeLock } from '../clientservices/memberSession/passcodeLock.ts'
import { LinksService } from '../clientservices/shell/linksService.ts'
import { RouterService } from '../clientservices/shell/routerService.ts'
import { SCREENS, topLayer } from '../foundation/layers.ts'
import { service } from '../foundation/reactive.ts'
import { appLinks } from '../platform/appLinks.ts'

/** From here on, links, pushes and reminders lead into the app, also those that have started it. */
export function followLinks() {
  const links = service(LinksService)
  const whenOpen = (run: () => void) => service(PasscodeLock).whenOpen(() => whenFree(run))
  links.whenOpen = whenOpen
  appLinks.onOpen((address) => whenOpen(() => links.handleOpenURL(address)))
  service(PushService).listenForPushes()
  service(NotificationService).attachReminderActivatedListener(whenOpen)
  void links.handleDeepLinks()
}

/**
 * A window over the screens may hold what the member is writing: the screen below it must not go. Nor must a session,
 * also one that is just opening: somebody would sit there alone.
 */
function whenFree(run: () => void) {
  const isInSession = () => service(AppointmentsService).isStarting || service(RouterService).isInSession
  const isFree = () => topLayer() === SCREENS && !isInSession()
  if (isFree()) run()
  else watch(isFree, run, { once: true })
}
