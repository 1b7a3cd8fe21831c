/*
 * Gives the view the current system notification and stores its id as the last one read when the
 * member dismisses it.
 */
import { PreferencesService } from '../../clientservices/account/preferencesService.ts'
import { UserNotificationService } from '../../clientservices/account/userNotificationService.ts'
import { ModalCtrl } from '../../foundation/modalCtrl.ts'
import { service } from '../../foundation/reactive.ts'

/** One notice of the service, shown until it is dismissed once. */
export class SystemAlertModalCtrl extends ModalCtrl {
  private readonly userNotifications = service(UserNotificationService)
  private readonly preferences = service(PreferencesService)
  readonly notice = this.userNotifications.getSystemNotification()

  dismissSystemNotificationModal() {
    // Saving is not awaited, so the window closes at once. Without a notice it just closes.
    if (this.notice) void this.preferences.setUserPreference('last_read_system_notification', this.notice.id)
    this.modalInstance.close()
  }
}
