import { once } from '../../foundation/events.ts'
import { service } from '../../foundation/reactive.ts'
import { AccountService } from '../account/accountService.ts'
import { ExternalActions, type ExternalAction } from '../shell/externalActions.ts'
import { PushNotifications } from './pushNotifications.ts'

/** Local reminders and pushes. */
export class NotificationService extends PushNotifications {
  /** Raises the event that a push or link asks for, once the member's user context is there. */
  handleExternalLoadAction(action: ExternalAction) {
    const raise = () => void setTimeout(() => service(ExternalActions).raiseEvent(action))
    const account = service(AccountService)
    if (account.retrievedUserContext && account.isLoggedIn()) raise()
    else once('event:userContextInitialized', raise)
  }
}
