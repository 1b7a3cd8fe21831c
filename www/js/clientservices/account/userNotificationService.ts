import { service } from '../../foundation/reactive.ts'
import { AuthHttp } from '../core/authHttp.ts'
import { MemberService, type ContextParts } from '../core/memberService.ts'
import { RecentChanges } from '../memberSession/recentChanges.ts'
import type { AccountMessage, UserNotification } from './userNotification.ts'

/** What the server has for the member to see. */
export class UserNotificationService extends MemberService {
  private readonly authHttp = service(AuthHttp)

  userNotification: UserNotification = this.held('userNotification', () => ({}))
  userAccountNotifications: AccountMessage[] = this.held('userAccountNotifications', () => [])
  private readonly read = new RecentChanges<number>()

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

  setUserAccountNotifications(messages: AccountMessage[] = []) {
    const read = this.read.latest
    this.userAccountNotifications = messages.filter(({ id }) => !read.includes(id))
  }

  getUserAccountNotifications() {
    return this.userAccountNotifications
  }

  async markReadUserAccountNotification(id: number) {
    await this.authHttp.put(`/account/messages/${id}/mark-as-read`)
    this.read.note(id)
  }
}
