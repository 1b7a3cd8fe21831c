import { MemberService } from '../core/memberService.ts'

export interface Group {
  id: number
  /** COACH: the chat with a coach; CLIENT: with a therapist. */
  groupType: string
  creatorId: number
}

export interface UserGroupsContext {
  userGroups: Group[]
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

  getGroupImmediate(id: number | string) {
    return this.userGroupContext?.userGroups.find((group) => String(group.id) === String(id))
  }

  getGroupByCreatorId(userId: number) {
    return this.userGroupContext?.userGroups.find(({ creatorId }) => creatorId === userId)
  }
}
