import type { ActivityHistory, ActivityType, PastActivity } from '../activities/activity.ts'
import type { ActivityCatalogue } from '../activities/activityCatalogue.ts'

/** By day string. */
export type ActivityBucket = Record<string, PastActivity[]>

/** Everything else that is recorded, such as a sign-in, is not listed. */
const KINDS: ActivityType[] = [
  ...(['relax', 'thoughts', 'goals', 'account', 'my_tools'] as const),
  ...(['collection', 'completed-module', 'group_session'] as const),
]

export const emptyBuckets = (): ActivityBucket[] => KINDS.map(() => ({}))

/** Sorts past activities by kind and day. Those that have come before are not listed twice. */
export function addToBuckets(
  buckets: ActivityBucket[],
  history: ActivityHistory['activityHistory'],
  catalogue: ActivityCatalogue,
  dayOf: (date: Date) => string,
) {
  for (const [name, records] of Object.entries(history)) {
    const kind = kindOf(name, catalogue)
    const bucket = kind && buckets[KINDS.indexOf(kind)]
    if (!bucket) continue
    for (const record of records) {
      const day = (bucket[dayOf(new Date(record.date))] ??= [])
      if (day.some(({ uniqueId }) => uniqueId === record.uniqueId)) continue
      const title = kind === 'collection' ? titleInCollection(name, record, catalogue) : record.title
      day.push({ ...record, title })
    }
  }
}

function kindOf(name: string, catalogue: ActivityCatalogue) {
  if (name === 'COMPLETED_COLLECTION') return 'collection'
  if (name === 'COMPLETED_MODULE') return 'completed-module'
  const kind = catalogue.getCategoryForActivity(name)
  const isListed = kind !== 'account' || catalogue.isHopePost(catalogue.getIdForActivity(name))
  return isListed ? kind : undefined
}

const titleInCollection = (name: string, { title }: PastActivity, catalogue: ActivityCatalogue) =>
  catalogue.getTranslatedCollectionActivity(name, title)
