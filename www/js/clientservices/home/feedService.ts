import { MemberService } from '../core/memberService.ts'
import { notAvailable } from '../core/notAvailable.ts'
import {
  FEED_PREFERENCES,
  type FeedContext,
  type FeedItemType,
  type FeedPreference,
  type FeedSetting,
} from './feed.ts'

declare module '../../appEvents.ts' {
  interface AppEvents {
    /** The feed's cards are to be fetched anew. */
    'request:refreshFeedContext': undefined
  }
}

/** The cards of the Home screen, and what the member likes to see of them. */
export class FeedService extends MemberService {
  feedContext: FeedContext = this.stored('feedContext', () => ({}))
  feedSettings: FeedSetting[] = this.held('feedSettings', () => [])

  setFeedContext(context?: FeedContext) {
    this.feedContext = context ?? {}
    this.store('feedContext')
  }

  getAllItemsOfType(type: FeedItemType) {
    return this.feedContext.feedItems?.filter((item) => item.type === type) ?? []
  }

  /** Grouped by type, in the order of the types. */
  getAllItemsOfTypes(types: FeedItemType[]) {
    return types.flatMap((type) => this.getAllItemsOfType(type))
  }

  getItemOfType(type: FeedItemType) {
    return this.feedContext.feedItems?.find((item) => item.type === type)
  }

  hasItemOfType(type: FeedItemType) {
    return this.getItemOfType(type) !== undefined
  }

  /** Asks the server what the member likes to see in the feed. */
  getFeedSettings() {}

  getUserFeedSettings() {
    return this.feedSettings
  }

  getPrefOptions() {
    return FEED_PREFERENCES
  }

  /** Saves how often the member wants to see such cards; `dismissed` removes them. Rejects when it is not saved. */
  setDiscoverPreferences(type: FeedItemType, value: FeedPreference, dismissed?: boolean): Promise<void>
  setDiscoverPreferences() {
    return notAvailable()
  }

  /** The server has taken the member's vote on the post that the feed shows: its card follows. */
  voteLocalCommunityPost(vote: 'up' | 'remove') {
    const item = this.getItemOfType('community')
    if (!item?.post) return
    item.post.score += vote === 'up' ? 1 : -1
    item.vote = { up: vote === 'up' }
  }
}
