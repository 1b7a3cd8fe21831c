import { AccountService } from '../../clientservices/account/accountService.ts'
import { getUserAvatar } from '../../clientservices/account/avatars.ts'
import { ProfileService, type PublicUser } from '../../clientservices/account/profileService.ts'
import type {
  GroupPost,
  GroupPostComment,
  PostOrComment,
  Vote,
} from '../../clientservices/community/groups.ts'
import { GroupsService } from '../../clientservices/community/groupsService.ts'
import { MemberPosts } from '../../clientservices/community/memberPosts.ts'
import { avatarModal } from '../../clientservices/community/modals.ts'
import { PostActions } from '../../clientservices/community/postActions.ts'
import { followPosts } from '../../clientservices/community/postEvents.ts'
import { PostsService } from '../../clientservices/community/postsService.ts'
import { SocialGates } from '../../clientservices/community/socialGates.ts'
import { reportUnlessHttp } from '../../clientservices/core/httpReply.ts'
import { PagedList } from '../../clientservices/core/pagedList.ts'
import { tellFailure } from '../../clientservices/core/tellFailure.ts'
import { service } from '../../foundation/reactive.ts'
import { ScreenCtrl, type ScreenState } from '../../foundation/screenCtrl.ts'
import { formatDate } from '../../helpers/dates.ts'
import { t } from '../../texts.ts'
import { followMember } from './followMember.ts'
import { PostTiles } from './postTiles.ts'

const PAGE_SIZE = 25

type Tab = 'shares' | 'likes' | 'comments'

/** A member as the communities know them: the face, and what they have written there. Only they see their likes. */
export class GroupsProfileCtrl extends ScreenCtrl {
  private readonly account = service(AccountService)
  private readonly actions = service(PostActions)
  private readonly groups = service(GroupsService)
  private readonly memberPosts = service(MemberPosts)
  private readonly posts = service(PostsService)
  readonly tiles = this.part(PostTiles)
  readonly otherUserId = this.state.params.userId ? Number(this.state.params.userId) : undefined
  readonly viewingOtherUser = this.otherUserId !== undefined
  private otherUser?: PublicUser
  loadingUser = false
  activeTab: Tab = 'shares'
  /** The communities that are still open: what was written in others does not show. */
  private publicGroupIds: number[] = []

  readonly lists = {
    shares: this.listOf<GroupPost>((offset) =>
      this.withPostLikes(this.memberPosts.getShares(PAGE_SIZE, offset, this.otherUserId)),
    ),
    likes: this.listOf<GroupPost>((offset) =>
      this.withPostLikes(this.memberPosts.getLikes(PAGE_SIZE, offset)),
    ),
    comments: this.listOf<GroupPostComment>((offset) => this.getComments(offset)),
  }

  constructor(state: ScreenState) {
    super(state)
    this.on('event:postSaved', ({ post }) => {
      for (const list of [this.lists.shares, this.lists.likes]) list.change(post.id, post)
    })
    if (this.viewingOtherUser) void this.loadUser()
    void this.load()
    this.on('event:online', () => {
      if (this.isMissing) void this.load()
    })
  }

  /** What has happened on other screens meanwhile. */
  override beforeEnter() {
    if (this.list.hasLoaded) void this.reload()
  }

  get list(): PagedList<PostOrComment> {
    return this.lists[this.activeTab] as unknown as PagedList<PostOrComment>
  }

  get user(): PublicUser | undefined {
    return this.viewingOtherUser ? this.otherUser : this.account.getAccountUser().user
  }

  /** Nothing could be had yet. */
  get isMissing() {
    return this.list.hasFailed && !this.list.hasLoaded
  }

  getUserName() {
    if (this.loadingUser) return `${t('LOADING')}...`
    return String(this.state.params.nickname ?? this.user?.publicName ?? '')
  }

  getUserAvatar() {
    return this.loadingUser ? '' : getUserAvatar(this.user)
  }

  getJoinedDate() {
    return this.user ? formatDate(this.user.createdAt, 'LL') : ''
  }

  findPublicGroupName({ groupId }: PostOrComment) {
    return this.groups.findPublicGroupName(groupId)
  }

  async setActiveTab(tab: Tab) {
    this.activeTab = tab
    // Those that the member does not like any more.
    if (tab === 'likes') this.lists.likes.remove((post) => !this.actions.hasVote(post))
    if (tab === 'comments' && this.list.hasLoaded) await this.reload()
    else if (!this.list.hasLoaded) await this.load()
  }

  /** The first page, also when it has failed before. */
  async load() {
    await this.list
      .loadMore()
      .catch((error: unknown) => reportUnlessHttp(error, 'The posts of a profile cannot be loaded'))
  }

  async loadMorePosts() {
    await this.list.loadMore().catch((error: unknown) => this.tellFailure(error))
  }

  showChooseAvatar() {
    void avatarModal.show().catch(() => {})
  }

  showUpdateNickname() {
    void service(SocialGates).showUpdateNickname()
  }

  private async reload() {
    if (this.activeTab === 'comments') this.memberPosts.drop('comments')
    await this.list.reload().catch((error: unknown) => this.tellFailure(error))
  }

  private async loadUser() {
    this.loadingUser = true
    try {
      const { data } = await service(ProfileService).getPublicUser(this.otherUserId!)
      this.otherUser = data
    } catch (error) {
      this.tellFailure(error)
    } finally {
      this.loadingUser = false
    }
  }

  private listOf<Item extends PostOrComment>(find: (offset: number) => Promise<Item[]>) {
    const list = new PagedList<Item>({
      pageSize: PAGE_SIZE,
      load: async ({ number }) => {
        const { publicGroups } = await this.groups.findPublicGroups()
        this.publicGroupIds = publicGroups.map(({ id }) => id)
        return find(number * PAGE_SIZE)
      },
      isShown: ({ groupId }) => this.publicGroupIds.includes(groupId),
    })
    followPosts(this, list)
    followMember(this, list)
    return list
  }

  private async getComments(offset: number) {
    const comments = await this.memberPosts.getComments(PAGE_SIZE, offset, this.otherUserId)
    if (this.viewingOtherUser)
      this.actions.addUserCommentVotes(await this.orTell(this.posts.getUserCommentLikes(comments)))
    return comments
  }

  /** Which of them the member likes. Of their own lists, it is all. */
  private async withPostLikes(finding: Promise<GroupPost[]>) {
    const posts = await finding
    const likes = this.viewingOtherUser
      ? await this.orTell(this.posts.getUserLikes(posts))
      : posts.map(({ id: postId, groupId }) => ({ postId, groupId, up: true, recordedAt: Date.now() }))
    this.actions.addUserVotes(likes)
    return posts
  }

  /** The posts can be read without their likes. */
  private async orTell(finding: Promise<Vote[]>) {
    return finding.catch((error: unknown) => {
      this.tellFailure(error)
      return []
    })
  }

  private tellFailure(error: unknown) {
    tellFailure(error, t('LOAD_PROFILE_CONTENT_ERROR'))
  }
}
