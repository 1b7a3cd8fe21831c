import { getAvatarCharacter } from '../../clientservices/account/avatars.ts'
import { reportUnlessHttp } from '../../clientservices/core/httpReply.ts'
import { FeedService } from '../../clientservices/home/feedService.ts'
import { NavigationService } from '../../clientservices/shell/navigationService.ts'
import { WEBSITE } from '../../environments/publicPages.ts'
import { Controller } from '../../foundation/controller.ts'
import { service } from '../../foundation/reactive.ts'
import { timeAgo } from '../../helpers/dates.ts'
import { t } from '../../texts.ts'
import { feedFunctions } from './feedFunctions.ts'

/** A post that the editors have picked from the communities. */
export class CommunityFeedItemCtrl extends Controller {
  private readonly feed = service(FeedService)
  private readonly navigation = service(NavigationService)
  isLiked = false
  private score = 0
  private likesUnderWay = 0

  /** Each time Home is entered: the member may have liked it on its own screen. */
  initialize() {
    if (this.likesUnderWay) return
    const item = this.feed.getItemOfType('community')
    this.isLiked = item?.vote?.up ?? false
    this.score = item?.post?.score ?? 0
  }

  get post() {
    return this.feed.getItemOfType('community')?.post
  }

  get author() {
    const { creatorAvatar, creatorId = 0, hollbrin } = this.post ?? {}
    return getAvatarCharacter(creatorAvatar, creatorId, hollbrin)
  }

  get communityName() {
    return this.feed.getItemOfType('community')?.params?.category ?? ''
  }

  get writtenAgo() {
    return this.post ? timeAgo(this.post.createdAt) : ''
  }

  get scoreText() {
    return shortNumber(this.score)
  }

  open() {
    feedFunctions.trackFeedItemClick('community')
    const params = { postId: this.post?.id, previousTab: 'app.home' }
    void this.navigation.navigate('app.communities-post-comments', params)
  }

  openCommunity() {
    feedFunctions.trackFeedItemClick('community')
    const params = { groupId: this.post?.groupId, order: 'hotness', previousTab: 'app.home' }
    void this.navigation.navigate('app.communities-posts', params)
  }

  async toggleLike() {
    const { post } = this
    if (!post) return
    const isLiked = (this.isLiked = !this.isLiked)
    this.score += this.isLiked ? 1 : -1
    this.likesUnderWay++
    try {
      const { PostsService } = await import('../../clientservices/community/postsService.ts')
      const posts = service(PostsService)
      await (isLiked ? posts.voteUp(post.id, post.groupId) : posts.removeVote(post))
    } catch (error) {
      // The next feed brings what the server has.
      reportUnlessHttp(error, 'A like is not sent')
    } finally {
      this.likesUnderWay--
    }
  }

  share() {
    feedFunctions.share(
      'Communities',
      `${t('SHARE_POST_TEXT')}\n`,
      `${WEBSITE}/community/post/${this.post?.id}`,
    )
  }
}

/** 999, 1K, 1.3K */
export const shortNumber = (number: number) =>
  number < 1000 ? String(number) : `${Math.round(number / 100) / 10}K`
