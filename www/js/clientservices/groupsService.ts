import { MemberService } from './memberService.ts'

export interface UserGroupsContext {
  userGroups: unknown[]
  pendingInvites: unknown[]
}

export interface NotificationContext {
  notifications: unknown[]
}

export class GroupsService extends MemberService {
  userGroupContext: UserGroupsContext | undefined = this.stored('userGroupContext', () => undefined)
  notificationContext: NotificationContext | undefined = this.held('notificationContext', () => undefined)

  setUserGroupsContext(context?: UserGroupsContext) {
    this.userGroupContext = context
    if (context) this.store('userGroupContext')
  }

  setNotificationContext(context?: NotificationContext) {
    this.notificationContext = context
  }
}
