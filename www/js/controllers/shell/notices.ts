import { AccountService } from '../../clientservices/account/accountService.ts'
import { ConsentService } from '../../clientservices/account/consentService.ts'
import { PreferencesService } from '../../clientservices/account/preferencesService.ts'
import type { AccountMessage } from '../../clientservices/account/userNotification.ts'
import { UserNotificationService } from '../../clientservices/account/userNotificationService.ts'
import { UserContexts } from '../../clientservices/memberSession/userContexts.ts'
import { OverlayService } from '../../clientservices/shell/overlayService.ts'
import { RouterService } from '../../clientservices/shell/routerService.ts'
import { Service, service } from '../../foundation/reactive.ts'
import { escapeMarkup } from '../../helpers/escapeMarkup.ts'
import { acceptTermsModal, systemAlertModal, updateVersionModal } from './noticeModals.ts'

/** What the server wants the member to be told. Each window opens once, however often it is due. */
export class Notices extends Service {
  private readonly account = service(AccountService)
  private readonly consent = service(ConsentService)
  private readonly userNotifications = service(UserNotificationService)
  private readonly preferences = service(PreferencesService)
  private readonly overlays = service(OverlayService)
  private readonly router = service(RouterService)
  private readonly openMessages = new Set<number>()

  /** The latest lies on top. */
  showDue() {
    this.checkForTerms()
    this.checkForSystemNotification()
    this.checkForAccountNotifications()
  }

  checkForTerms() {
    if (this.consent.shouldViewTerms()) void acceptTermsModal.open()
  }

  hasSystemNotification() {
    const notice = this.userNotifications.getSystemNotification()
    const lastRead = Number(this.preferences.getUserPreference('last_read_system_notification') ?? 0)
    return this.account.isLoggedIn() && notice !== undefined && notice.id !== lastRead
  }

  checkForSystemNotification() {
    const isElsewhere = (['app.login', 'app.onboarding', 'app.userOnboarding'] as const).some((name) =>
      this.router.isIn(name),
    )
    if (!isElsewhere && this.hasSystemNotification()) void systemAlertModal.open()
  }

  checkForAccountNotifications() {
    for (const message of this.userNotifications.getUserAccountNotifications())
      void this.showAccountNotification(message)
  }

  async showAccountNotification({ id, message }: AccountMessage) {
    if (this.openMessages.has(id)) return
    this.openMessages.add(id)
    await this.overlays.showAlert(escapeMarkup(message))
    this.openMessages.delete(id)
    if (!this.account.isLoggedIn()) return
    // One that stays unread on the server comes back with a later user context.
    await this.userNotifications.markReadUserAccountNotification(id).catch(() => {})
  }

  checkForVersionUpdate() {
    const applicationUpdate = service(UserContexts).current?.applicationUpdate
    // The phone's question for the camera or the microphone would tear the window apart.
    if (applicationUpdate && !this.router.isInSession)
      void updateVersionModal.open({ forceUpdate: applicationUpdate.mandatory })
  }
}
