import type { GuidedPath, PathContext, PathProgress } from './path.ts'

/** Marks the activity that the record names, where the journeys still have it. */
export function markActivity({ paths }: PathContext, { pathId, pathDayId, pathDayActivityId }: PathProgress) {
  const day = paths.find(({ id }) => id === pathId)?.pathDays.find(({ id }) => id === pathDayId)
  const activity = day?.pathDayActivities.find(({ id }) => id === pathDayActivityId)
  if (activity) activity.complete = true
}

/** Marks the days and journeys that are complete. Nothing is ever unmarked: a new context brings new records. */
export function markDays({ paths }: PathContext) {
  for (const path of paths) if (markDaysOf(path)) path.complete = true
}

/** Behind an open day that may not be skipped, no day counts as complete, whatever was done in it. */
function markDaysOf({ pathDays }: GuidedPath) {
  let isComplete = true
  for (const day of pathDays) {
    if (day.pathDayActivities.every(({ complete }) => complete)) day.complete = true
    else if (day.canSkip) isComplete = false
    else return false
  }
  return isComplete
}
