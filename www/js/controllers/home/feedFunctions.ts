import { AnalyticsService } from '../../clientservices/core/analyticsService.ts'
import type { FeedItemType } from '../../clientservices/home/feed.ts'
import { FeedService } from '../../clientservices/home/feedService.ts'
import { OverlayService } from '../../clientservices/shell/overlayService.ts'
import { WEBSITE } from '../../environments/publicPages.ts'
import { service } from '../../foundation/reactive.ts'
import { menu } from '../../overlays/menu.ts'
import { share as phone } from '../../platform/share.ts'
import { t } from '../../texts.ts'

const note = (event: string, category: string) => service(AnalyticsService).eventTrack(event, { category })

/** What the cards of the feed have in common. */
export const feedFunctions = {
  upVote(type: FeedItemType) {
    note('feedUpvote', type)
    void service(FeedService).upVote(type)
  },

  downVote(type: FeedItemType) {
    note('feedDownvote', type)
    void service(FeedService).downVote(type)
  },

  /** More or less of such cards. */
  showOptions(type: FeedItemType) {
    service(OverlayService).actionSheet.show({
      titleText: t('OPTIONS'),
      ...menu([
        { text: t('FEED_ITEM_LIKE'), icon: 'heart', run: () => feedFunctions.upVote(type) },
        { text: t('FEED_ITEM_DISLIKE'), icon: 'close', run: () => feedFunctions.downVote(type) },
      ]),
    })
  },

  /** No such cards any more. */
  showOptionsForRemove(type: FeedItemType) {
    service(OverlayService).actionSheet.show({
      titleText: t('OPTIONS'),
      buttons: [{ text: t('REMOVE_THIS'), icon: 'close' }],
      buttonClicked() {
        void service(FeedService).setDiscoverPreferences(type, 'NEVER', true)
        service(FeedService).updateDailyDownVotes(type)
      },
    })
  },

  trackFeedItemClick: (category: string) => note('feedItemClicked', category),

  share(category: string, text: string, url = WEBSITE) {
    phone.open(text, url)
    note('feedItemShared', category)
  },
}
