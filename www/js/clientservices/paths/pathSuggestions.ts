import type { GuidedPath, PathContext, PathDay, PathDayActivity } from './path.ts'

export interface PlaceInPath {
  prevActivitiesCountInPath: number
  nextActivitiesCountInPath: number
  isLastPathDayInPath: boolean
  isLastActivityInPathDay: boolean
}

/** The first open day. The one that was completed today stays it until tomorrow. */
export function suggestDay({ paths }: PathContext, completedToday?: number): PathDay | undefined {
  return paths
    .filter(({ complete }) => !complete)
    .flatMap(({ pathDays }) => pathDays)
    .find(({ id, complete }) => id === completedToday || !complete)
}

/** Goes on where the member has done something last, else with the first journey that is open. */
export function suggestActivity({ paths, pathProgress }: PathContext): PathDayActivity | undefined {
  if (!pathProgress) return undefined
  if (pathProgress.length === 0) return firstActivity(paths[0])
  const open = paths.filter(({ complete }) => !complete)
  const [latest] = pathProgress
    .filter(({ pathId }) => open.some(({ id }) => id === pathId))
    .reverse()
    .sort((one, other) => timeOf(other) - timeOf(one))
  if (!latest) return firstActivity(open[0])

  const days = open.find(({ id }) => id === latest.pathId)!.pathDays
  const day = days.find(({ id }) => id === latest.pathDayId)
  // A day that was skipped may begin with what is done already.
  return day?.pathDayActivities.find(isOpen) ?? days.find(isOpen)?.pathDayActivities[0]
}

/** What the care team has asked for stays the next thing to do, also when it is done. */
export function suggestHomework({ pathDayActivities }: PathDay) {
  return pathDayActivities.find(isOpen) ?? pathDayActivities[0]
}

export function placeInPath({ pathDays }: GuidedPath, { id, pathDayId }: PathDayActivity): PlaceInPath {
  const activities = pathDays.flatMap(({ pathDayActivities }) => pathDayActivities)
  const index = activities.findIndex((activity) => activity.id === id)
  return {
    prevActivitiesCountInPath: index,
    nextActivitiesCountInPath: activities.length - index - 1,
    isLastPathDayInPath: pathDays.at(-1)?.id === pathDayId,
    isLastActivityInPathDay: activities[index + 1]?.pathDayId !== pathDayId,
  }
}

const firstActivity = (path?: GuidedPath) => path?.pathDays[0]?.pathDayActivities[0]
const isOpen = ({ complete }: { complete?: boolean }) => !complete
const timeOf = ({ updatedAt }: { updatedAt: number | string }) => new Date(updatedAt).getTime()
