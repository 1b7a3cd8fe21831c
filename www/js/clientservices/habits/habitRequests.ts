import type { OfflineHabitData } from './habit.ts'

/** How ratings reach the server: new ones and changes in one request each, what has waited all together. */
export function requestFor(ratings: readonly OfflineHabitData[], areNew: boolean) {
  const areChanges = ratings.every(({ update }) => update)
  const areAlike = areChanges || ratings.every(({ update }) => !update)
  if (!areNew || !areAlike) return { path: '/habits/offline', body: { data: ratings.map(asWaited) } }
  return { path: areChanges ? '/habits/multiUpdate' : '/habits/multiRecord', body: ratings.map(asNew) }
}

function asNew({ goalMet, ...rating }: OfflineHabitData) {
  return { ...contentOf(rating), habitDataId: rating.update ? rating.id : undefined, goalMet: !!goalMet }
}

function asWaited(rating: OfflineHabitData) {
  const { id, update, recordedAt } = rating
  return { ...contentOf(rating), recordedAt, ...(update && { habitDataId: id, update }) }
}

function contentOf(rating: Omit<OfflineHabitData, 'goalMet'>) {
  const { habitId, habitValueId, habitSubValueIds, localId, habitDataNotes } = rating
  const experiencedAt = new Date(rating.experiencedAt)
  return { localId, habitId, habitValueId, habitSubValueIds, experiencedAt, notes: habitDataNotes?.notes }
}
