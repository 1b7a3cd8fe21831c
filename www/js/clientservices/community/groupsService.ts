import { Service, service } from '../../foundation/reactive.ts'
import { AuthHttp } from '../core/authHttp.ts'
import { FeedService } from '../home/feedService.ts'
import type { GroupPost, GroupPostData, PractitionerChat } from './groups.ts'

/** Reads and writes in groups and chats. It comes with the screens that do. */
export class GroupsService extends Service {
  private readonly authHttp = service(AuthHttp)
  private readonly feed = service(FeedService)

  async findUserPrivateGroups() {
    return (await this.authHttp.get<PractitionerChat[]>('/groups/private')).data
  }

  /** Writes to a community, a chat or, with the member's `personalGroupId`, to the hope board. */
  async createGroupPost(
    groupId: number,
    title: string,
    postData: GroupPostData[] = [],
    localId: string = crypto.randomUUID(),
  ) {
    const body = { groupId, title, postData, mentionedPractitionersIds: [], localId }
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
