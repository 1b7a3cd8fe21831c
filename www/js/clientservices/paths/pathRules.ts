import type { GuidedPath, PathDay, PathDayActivity } from './path.ts'

/** What the journey screens let the member open. */

export function isDayComplete({ complete, pathDayActivities }: PathDay) {
  return !!complete || pathDayActivities.every((activity) => activity.complete)
}

export function isPathDayStarted({ pathDayActivities }: PathDay) {
  return pathDayActivities.some(({ complete }) => complete)
}

/** The first day, one that was begun or given as homework, and every one whose way there is done or skipped. */
export function canGoToDay({ pathDays }: GuidedPath, day: PathDay, isHomework: boolean) {
  const before = pathDays.slice(0, day.ordinal)
  const isOpen = before.every((earlier) => earlier.canSkip || isDayComplete(earlier))
  return isOpen || isHomework || isPathDayStarted(day) || day.pathDayActivities.length === 0
}

/** One after the other. */
export function canGoToActivity({ pathDayActivities }: PathDay, { id }: Pick<PathDayActivity, 'id'>) {
  const index = pathDayActivities.findIndex((activity) => activity.id === id)
  return index >= 0 && pathDayActivities.slice(0, index).every(({ complete }) => complete)
}
