import { service } from '../../foundation/reactive.ts'
import type { ContentItemType, ExternalCollectionActivity } from '../collections/collections.ts'
import { MemberService } from '../core/memberService.ts'
import { ActivityCatalogue } from './activityCatalogue.ts'
import { ActivityService } from './activityService.ts'

/** What the member does in a collection; also in a tool that one of its items has opened. */
export class CollectionItemService extends MemberService {
  private readonly activities = service(ActivityService)
  private readonly catalogue = service(ActivityCatalogue)
  externalCollectionActivity: ExternalCollectionActivity | undefined = this.held(
    'externalCollectionActivity',
    () => undefined,
  )

  /** Without an item, the collection itself was looked at. */
  recordCollectionActivity(
    collection: number,
    item: number | '' = '',
    title = '',
    itemType: ContentItemType | '' = '',
  ) {
    const metadata = { type: 'collection' as const, collection, item, title, itemType }
    this.activities.recordActivity({ ...this.catalogue.activities.collection!, metadata })
  }

  /** An item leads into a tool, which will report when the member is done. */
  setExternalCollectionActivity(item: {
    collectionId: number
    itemId: number
    title: string
    type: ContentItemType
  }) {
    const { collectionId: collection, itemId, title, type: itemType } = item
    this.externalCollectionActivity = { collection, item: itemId, title, itemType, isCompleted: false }
  }

  /** An item of a collection has opened the tool at hand. */
  isExternalCollectionActivitySet() {
    return this.externalCollectionActivity !== undefined
  }

  /** A tool that ends names what was done, if it can. */
  updateExternalCollectionActivityTitle(title: string) {
    if (this.externalCollectionActivity) this.externalCollectionActivity.title = title
  }

  /** Records the waiting item as a completed activity and forgets it. */
  completeExternalCollectionActivity() {
    const done = this.consumeExternalCollectionActivity()
    if (done) this.recordCollectionActivity(done.collection, done.item, done.title, done.itemType)
  }

  consumeExternalCollectionActivity() {
    const activity = this.externalCollectionActivity
    this.externalCollectionActivity = undefined
    return activity
  }
}
