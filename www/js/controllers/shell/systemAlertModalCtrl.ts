import { AccountService } from '../../clientservices/account/accountService.ts'
import { ModalCtrl } from '../../foundation/modalCtrl.ts'
import { service } from '../../foundation/reactive.ts'

/** One notice of the service, shown until it is dismissed once. */
export class SystemAlertModalCtrl extends ModalCtrl {
  private readonly account = service(AccountService)
  readonly notice = this.account.getSystemNotification()

  dismissSystemNotificationModal() {
    if (this.notice) void this.account.setUserPreference('last_read_system_notification', this.notice.id)
    this.modalInstance.close()
  }
}
