import { MemberService, type ContextParts } from '../core/memberService.ts'
import { RecentChanges } from '../memberSession/recentChanges.ts'
import type { Group, PublicGroupContext, UserGroupsContext } from './groups.ts'

/** The groups and chats that the member belongs to, and the communities as far as they are known. */
export class MemberGroupsService extends MemberService {
  userGroupContext: UserGroupsContext | undefined = this.stored('userGroupContext', () => undefined)
  publicGroupContext: PublicGroupContext | undefined = this.held('publicGroupContext', () => undefined)
  private readonly lists = new RecentChanges<UserGroupsContext>()
  protected override readonly contextParts: ContextParts = {
    userGroupsContext: {
      form: { userGroups: [], pendingInvites: [] },
      take: (groups) => this.setUserGroupsContext(this.lists.latest.at(-1) ?? groups),
    },
  }

  setUserGroupsContext(context?: UserGroupsContext) {
    this.userGroupContext = context
    if (context) this.store('userGroupContext')
  }

  /** Every list that is newer than the user contexts that may still be on their way. */
  changeUserGroups(context: UserGroupsContext) {
    this.lists.note(context)
    this.setUserGroupsContext(context)
  }

  /** In groups where the member had no other name than the old one. */
  renameMember(before: string | undefined, nickname: string) {
    for (const group of this.userGroupContext?.userGroups ?? [])
      if (group.nickname === before) group.nickname = nickname
    this.store('userGroupContext')
  }

  /** An id from an address is a text. */
  getGroupImmediate(id: number | string): Group | undefined {
    const groups = [
      ...(this.userGroupContext?.userGroups ?? []),
      ...(this.publicGroupContext?.publicGroups ?? []),
    ]
    return groups.find((group) => String(group.id) === String(id))
  }

  getGroupByCreatorId(userId: number) {
    return this.userGroupContext?.userGroups.find(({ creatorId }) => creatorId === userId)
  }
}
