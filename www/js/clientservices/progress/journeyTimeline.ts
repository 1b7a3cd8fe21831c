import type { GuidedPath, PathDayActivity, PathProgress } from '../paths/path.ts'

export interface TimelineItem {
  activity: PathDayActivity
  dayName: string
  /** Of one that is done. */
  completedAt?: number | string
}

/**
 * The activity that comes next, then those that are done: the one latest in the journey first, whenever it
 * was done.
 */
export function journeyTimeline(
  { pathDays }: GuidedPath,
  progress: readonly PathProgress[],
  next?: PathDayActivity,
): TimelineItem[] {
  const done = pathDays.flatMap(({ name, pathDayActivities }) =>
    pathDayActivities.flatMap((activity) => {
      const record = progress.find(({ pathDayActivityId }) => pathDayActivityId === activity.id)
      return record ? { activity, dayName: name, completedAt: record.updatedAt } : []
    }),
  )
  const nextDay = pathDays.find(({ id }) => id === next?.pathDayId)
  const coming = next ? [{ activity: next, dayName: nextDay?.name ?? '' }] : []
  return [...coming, ...done.reverse()]
}
