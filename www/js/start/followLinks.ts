import { NotificationService } from '../clientservices/core/notificationService.ts'
import { LinksService } from '../clientservices/shell/linksService.ts'
import { PasscodeLock } from '../controllers/shell/passcodeLock.ts'
import { service } from '../foundation/reactive.ts'
import { appLinks } from '../platform/appLinks.ts'

/** From here on, links, pushes and reminders lead into the app, also those that have started it. */
export function followLinks() {
  const links = service(LinksService)
  links.whenOpen = (run) => service(PasscodeLock).whenOpen(run)
  appLinks.onOpen((address) => links.whenOpen!(() => links.handleOpenURL(address)))
  service(NotificationService).listenForPushes()
  service(NotificationService).attachReminderActivatedListener()
  void links.handleDeepLinks()
}
