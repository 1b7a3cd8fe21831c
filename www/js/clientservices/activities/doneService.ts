import { service, Service } from '../../foundation/reactive.ts'
import type { ActivitySource } from './activity.ts'
import { ActivityService } from './activityService.ts'
import { CollectionItemService } from './collectionItemService.ts'

/** Something that the member has finished in a tool. */
export interface Done {
  /** The name of the tool's own activity. Ratings have none: they are kept as what they are. */
  activity?: string
  /** What the collection's item did, where the tool can name it. */
  title?: string
  recommendationId?: number | null
  source?: ActivitySource | null
}

/**
 * Tools say here that the member has done something. What follows is no matter of theirs: an item of a collection
 * that has opened the tool is done in place of the tool's own activity, and journeys, homework, the levels and the
 * streak hear of it.
 */
export class DoneService extends Service {
  private readonly activities = service(ActivityService)
  private readonly items = service(CollectionItemService)

  done({ activity, title, recommendationId, source }: Done) {
    if (this.items.isExternalCollectionActivitySet()) {
      if (title) this.items.updateExternalCollectionActivityTitle(title)
      this.items.completeExternalCollectionActivity()
    } else if (activity) this.activities.recordActivity(activity, recommendationId, source)
  }
}
