import { AccountService } from '../../clientservices/account/accountService.ts'
import { service } from '../../foundation/reactive.ts'
import { ScreenCtrl } from '../../foundation/screenCtrl.ts'
import { t } from '../../texts.ts'

/** Help in a crisis. */
export class ResourcesCtrl extends ScreenCtrl {
  private readonly account = service(AccountService)

  /** What the member's organisation recommends, or else numbers that anybody can call. Never nothing. */
  getPersonalizedResources() {
    return this.account.getConnectionContext().resourceContent?.trim() || t('CRISIS_NUMBERS')
  }
}
