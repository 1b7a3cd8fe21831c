import { MemberService } from '../core/memberService.ts'

export interface FeedContext {
  feedItems?: unknown[]
}

export class FeedService extends MemberService {
  feedContext: FeedContext = this.stored('feedContext', () => ({}))

  setFeedContext(context?: FeedContext) {
    this.feedContext = context ?? {}
    this.store('feedContext')
  }

  /** Asks the server what the member likes to see in the feed. */
  getFeedSettings() {}
}
