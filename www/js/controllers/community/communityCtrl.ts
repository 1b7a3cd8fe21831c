import {
  getCommunityDescription,
  getCommunityImage,
  getCommunityName,
} from '../../clientservices/community/communityDisplay.ts'
import { PostWriting } from '../../clientservices/community/postWriting.ts'
import { SocialGates } from '../../clientservices/community/socialGates.ts'
import { SocialNotifications } from '../../clientservices/community/socialNotifications.ts'
import { Environment } from '../../clientservices/core/environmentService.ts'
import { reportUnlessHttp } from '../../clientservices/core/httpReply.ts'
import { NavigationService } from '../../clientservices/shell/navigationService.ts'
import { RouterService } from '../../clientservices/shell/routerService.ts'
import { service } from '../../foundation/reactive.ts'
import { ScreenCtrl, type ScreenState } from '../../foundation/screenCtrl.ts'
import { showDueRules } from './dueRules.ts'
import { onceMemberIsKnown } from './onceMemberIsKnown.ts'
import { PostList } from './postList.ts'
import { PostTiles } from './postTiles.ts'

/** Of what is loaded. Who has read so far gets the next page. */
const LOADS_AFTER = 0.6

/** One community: what it is about, and what its members write. */
export class CommunityCtrl extends ScreenCtrl {
  private readonly gates = service(SocialGates)
  private readonly notifications = service(SocialNotifications)
  readonly list = this.part(PostList)
  readonly tiles = this.part(PostTiles)
  /** The header shows. It makes way for the list, which then loads further pages. */
  expanded = true

  constructor(state: ScreenState) {
    super(state)
    const { groupId, order } = state.params
    this.watch(
      () => this.list.group?.id,
      (id) => void (id && this.notifications.clearGroupNotification(id)),
    )
    this.on('event:appResumed', () => void this.catchUp())
    // With a screen reader, the editor may be a page: this screen moves when it shows again.
    this.on('event:postSaved', ({ post, isNew }) => {
      if (isNew && post.groupId === this.list.group?.id) this.later(0, () => void this.showOwnPost())
    })
    void this.list.open(String(groupId), order as string | undefined)
  }

  /** Says what communities are for, and asks for their rules, where the member has not seen them lately. */
  override beforeEnter() {
    onceMemberIsKnown(this, () => {
      if (!this.gates.introduceCommunity(() => this.showRules())) this.showRules()
    })
  }

  get name() {
    return this.list.group ? getCommunityName(this.list.group) : ''
  }

  get description() {
    return this.list.group ? getCommunityDescription(this.list.group) : ''
  }

  get imageUrl() {
    const { group } = this.list
    return group && (getCommunityImage('COMMUNITY_FEATURE', group) ?? group.imageUrl)
  }

  showCreatePost() {
    const { group } = this.list
    if (group) void service(PostWriting).showCreatePost(group)
  }

  /** It stands on top of the newest. */
  private async showOwnPost() {
    if (this.list.order !== 'date') await this.list.showNew()
    service(RouterService).stage.scrollToTop()
  }

  /** How far the member has scrolled: 1 is the end. */
  readOn(share: number) {
    if (!this.expanded && share > LOADS_AFTER) void this.list.loadAhead()
  }

  /** The member has come back to the top: what is new shows there, without a word where it cannot be had. */
  async refresh() {
    const { order, posts } = this.list
    if (!service(Environment).isOnline() || !posts.hasLoaded) return
    // Who has read on meanwhile keeps their place.
    const refreshing = order === 'score' ? posts.reload(() => this.expanded) : posts.catchUp()
    await refreshing.catch((error: unknown) => reportUnlessHttp(error, 'Posts cannot be loaded'))
  }

  private showRules() {
    const { groupId, order } = this.state.params as Record<string, string>
    const params = { intro: true, groupId, order }
    const show = () =>
      void service(NavigationService).navigate('app.communities-help', params, { replace: true })
    showDueRules(this, show)
  }

  private async catchUp() {
    const { group, order, posts } = this.list
    if (!group || order !== 'date' || !posts.hasLoaded) return
    try {
      await posts.catchUp()
      await this.notifications.clearGroupNotification(group.id, true)
    } catch (error) {
      reportUnlessHttp(error, 'New posts cannot be loaded')
    }
  }
}
