/*
 * Checks which step, day and homework a member is offered next, where a step lies in its journey,
 * and which icon marks it. The suggestion tests build small journeys with context, which lets
 * markActivity and markDays set what is complete instead of writing it by hand. The ids spell out
 * the place of a step, so the expected values can be read off directly.
 */
import { expect, it } from 'vitest'
import { fixedActivities } from '../activities/fixedActivities.ts'
import { activityIcon } from './activityIcon.ts'
import type { GuidedPath, PathContext, PathDayActivity } from './path.ts'
import { markActivity, markDays } from './pathProgress.ts'
import { placeInPath, suggestActivity, suggestDay, suggestHomework } from './pathSuggestions.ts'

/**
 * Journeys written as the number of activities in each day. A day has an id like 12 (the second of journey 1),
 * an activity one like 123. The days of 1 may be skipped.
 */
function context(days: number[][], done?: number[]): PathContext {
  const paths = days.map((counts, index): GuidedPath => {
    const pathId = index + 1
    const pathDays = counts.map((count, ordinal) => {
      const id = pathId * 10 + ordinal + 1
      // An id has one digit for each level, so a journey can have at most nine days and a day nine
      // activities. A tenth activity of day 11 would be 120, which the division by 10 below reads
      // as part of day 12.
      const pathDayActivities = Array.from({ length: count }, (_, place) => ({
        ...{ id: id * 10 + place + 1, pathId, pathDayId: id, type: 'MOOD' as const, name: '' },
      }))
      return { id, pathId, ordinal, name: '', canSkip: pathId === 1, pathDayActivities }
    })
    return { id: pathId, name: '', pathDays }
  })
  // The order of done is also the order in time: in [111, 211] the second gets 1000 and is the
  // latest. Leaving done out keeps the progress undefined, which is another case than an empty
  // list.
  const pathProgress = done?.map((id, index) => {
    const pathDayId = Math.floor(id / 10)
    // The earlier ones as text, as some servers write it.
    const updatedAt = index ? index * 1000 : new Date(0).toISOString()
    return { pathId: Math.floor(id / 100), pathDayId, pathDayActivityId: id, updatedAt }
  })
  const made = { paths, pathProgress }
  pathProgress?.forEach((record) => markActivity(made, record))
  markDays(made)
  return made
}

// With [111, 121, 122] the latest record lies in day 12, where nothing is open, so the first open
// day, 11, is offered from its start: 111, though that is done. Records of a complete journey no
// longer count.
it.each<[string, number[] | undefined, number | undefined]>([
  ['nothing before the progress is known', undefined, undefined],
  ['the first step to a newcomer', [], 111],
  ['the next one of the day worked on last', [111, 211], 212],
  ['the next one of an earlier day that the member has gone back to', [111, 121], 122],
  ['the start of the first open day after a whole one, though it was begun', [111, 121, 122], 111],
  ['another journey once one is complete', [111, 112, 121, 122, 131], 211],
  ['nothing when all is done', [111, 112, 121, 122, 131, 211, 212], undefined],
])('offers %s', (_, done, next) => {
  expect(suggestActivity(context([[2, 2, 1], [2]], done))?.id).toBe(next)
})

it('keeps to the homework, and to the day that was completed today', () => {
  const journeys = context([[1, 1], [1]], [111])
  const day = journeys.paths[0]!.pathDays[0]!
  expect(suggestHomework(day)?.id).toBe(111)
  expect([suggestDay(journeys, 11)?.id, suggestDay(journeys)?.id]).toEqual([11, 12])
  // Journey 1 is complete here and drops out before its days are looked at, so naming day 11 does
  // not hold it.
  expect(suggestDay(context([[1], [1]], [111]), 11)?.id).toBe(21)
})

it('tells what lies before and after a step', () => {
  const [path] = context([[2, 1]]).paths
  // Object.values follows the order in which placeInPath writes its fields, so the rows below
  // depend on that order.
  const places = path!.pathDays
    .flatMap((day) => day.pathDayActivities)
    .map((activity) => Object.values(placeInPath(path!, activity)))
  expect(places).toEqual([
    [0, 2, false, false],
    [1, 1, false, true],
    [2, 0, true, true],
  ])
})

it.each<[PathDayActivity['type'], string | undefined, string]>([
  ['LESSON', undefined, 'activity-audio'],
  ['ACTIVITY', 'COMPLETED_RETHINK', 'activity-thoughts'],
  ['ACTIVITY', 'COMPLETED_ANXIETY_YOUR_ANXIETY_GOALS', 'activity-plan'],
  ['ACTIVITY', 'ADD_PICTURE_TO_HOPE_FEED', 'activity-hope'],
  ['ACTIVITY', 'ADD_THOUGHT_TO_HOPE_FEED', 'activity-plan'],
  ['ACTIVITY', undefined, 'activity-plan'],
])('marks %s %s with %s', (type, name = '', icon) => {
  expect(activityIcon(type, fixedActivities()[name])).toBe(icon)
})
