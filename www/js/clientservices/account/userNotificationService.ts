import { service } from '../../foundation/reactive.ts'
import { AuthHttp } from '../core/authHttp.ts'
import { MemberService, type ContextParts } from '../core/memberService.ts'
import type { AccountMessage, UserNotification } from './userNotification.ts'

/** What the server has for the member to see. */
export class UserNotificationService extends MemberService {
  private readonly authHttp = service(AuthHttp)

  userNotification: UserNotification = this.held('userNotification', () => ({}))
  userAccountNotifications: AccountMessage[] = this.held('userAccountNotifications', () => [])

  protected override readonly contextParts: ContextParts = {
    userNotification: { form: {}, take: (notification) => this.setUserNotification(notification) },
    userMessages: { form: [], take: (messages) => this.setUserAccountNotifications(messages) },
  }

  setUserNotification(notification?: UserNotification) {
    this.userNotification = notification ?? {}
  }

  getUserNotification() {
    return this.userNotification
  }

  getSystemNotification() {
    return this.userNotification.systemNotification
  }

  hasNewDocuments() {
    return this.userNotification.newDocuments ?? false
  }

  setUserAccountNotifications(messages?: AccountMessage[]) {
    this.userAccountNotifications = messages ?? []
  }

  getUserAccountNotifications() {
    return this.userAccountNotifications
  }

  markReadUserAccountNotification(id: number) {
    return this.authHttp.put(`/account/messages/${id}/mark-as-read`)
  }
}
