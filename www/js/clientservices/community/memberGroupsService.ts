import { MemberService, type ContextParts } from '../core/memberService.ts'
import type { Group, NotificationContext, UserGroupsContext } from './groups.ts'

/** The groups and chats that the member belongs to, and what is new there. */
export class MemberGroupsService extends MemberService {
  userGroupContext: UserGroupsContext | undefined = this.stored('userGroupContext', () => undefined)
  notificationContext: NotificationContext | undefined = this.held('notificationContext', () => undefined)
  protected override readonly contextParts: ContextParts = {
    userGroupsContext: {
      form: { userGroups: [], pendingInvites: [] },
      take: (groups) => this.setUserGroupsContext(groups),
    },
    notificationContext: {
      form: { notifications: [] },
      take: (notifications) => this.setNotificationContext(notifications),
    },
  }

  setUserGroupsContext(context?: UserGroupsContext) {
    this.userGroupContext = context
    if (context) this.store('userGroupContext')
  }

  setNotificationContext(context?: NotificationContext) {
    this.notificationContext = context
  }

  getGroupImmediate(id: number | string): Group | undefined {
    return this.userGroupContext?.userGroups.find((group) => String(group.id) === String(id))
  }

  getGroupByCreatorId(userId: number) {
    return this.userGroupContext?.userGroups.find(({ creatorId }) => creatorId === userId)
  }
}
