import { service } from '../../foundation/reactive.ts'
import { AuthHttp } from '../core/authHttp.ts'
import { MemberService, type ContextParts } from '../core/memberService.ts'
import { FeedService } from '../home/feedService.ts'
import type {
  Group,
  GroupPost,
  GroupPostData,
  NotificationContext,
  PractitionerChat,
  UserGroupsContext,
} from './groups.ts'

export class GroupsService extends MemberService {
  private readonly authHttp = service(AuthHttp)
  private readonly feed = service(FeedService)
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

  async findUserPrivateGroups() {
    return (await this.authHttp.get<PractitionerChat[]>('/groups/private')).data
  }

  /** Writes to a community, a chat or, with the member's `personalGroupId`, to the hope board. */
  async createGroupPost(groupId: number, title: string, postData: GroupPostData[] = []) {
    const body = { groupId, title, postData, mentionedPractitionersIds: [] }
    return (await this.authHttp.post<GroupPost>('/groups/post', body)).data
  }

  async voteUp(postId: number, groupId: number) {
    await this.authHttp.post('/groups/post/voteUp', { postId, groupId })
    if (this.isInFeed(postId)) this.feed.voteLocalCommunityPost('up')
  }

  async removeVote({ id }: Pick<GroupPost, 'id'>) {
    await this.authHttp.post('/groups/post/removeVote', { postId: id })
    if (this.isInFeed(id)) this.feed.voteLocalCommunityPost('remove')
  }

  /** Home shows a post of the communities. */
  private isInFeed(postId: number) {
    return this.feed.getItemOfType('community')?.post?.id === postId
  }
}
