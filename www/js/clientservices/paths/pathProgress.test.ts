import { expect, it } from 'vitest'
import type { GuidedPath, PathDay } from './path.ts'
import { canGoToActivity, canGoToDay } from './pathRules.ts'
import { markActivity, markDays } from './pathProgress.ts'

/** A journey written as the activities of its days: `x` is done, `-` is open; `?` before a day lets it be skipped. */
function journey(...days: string[]): GuidedPath {
  const pathDays = days.map((text, ordinal): PathDay => {
    const marks = [...text.replace('?', '')]
    const pathDayActivities = marks.map((mark, index) => ({
      ...{ id: ordinal * 10 + index, pathId: 1, pathDayId: ordinal, type: 'MOOD' as const, name: '' },
      complete: mark === 'x',
    }))
    return { id: ordinal, pathId: 1, ordinal, name: '', canSkip: text.startsWith('?'), pathDayActivities }
  })
  return { id: 1, name: '', pathDays }
}

it.each([
  [['xx', 'x'], [true, true], true],
  [['', 'x'], [true, true], true],
  [[], [], true],
  [['?x-', 'xx', '-', 'x'], [undefined, true, undefined, undefined], undefined],
  [['-', 'x'], [undefined, undefined], undefined],
])('works out what is complete of %j', (days, completeDays, isComplete) => {
  const path = journey(...days)
  markDays({ paths: [path] })
  expect(path.pathDays.map(({ complete }) => complete)).toEqual(completeDays)
  expect(path.complete).toBe(isComplete)
})

it('marks nothing for a day that is not in the journey', () => {
  const path = journey('-')
  const record = { pathId: 1, pathDayId: 7, pathDayActivityId: 0, updatedAt: 0 }
  markActivity({ paths: [path] }, record)
  expect(path.pathDays[0]!.pathDayActivities[0]!.complete).toBe(false)
  markActivity({ paths: [path] }, { ...record, pathDayId: 0 })
  expect(path.pathDays[0]!.pathDayActivities[0]!.complete).toBe(true)
})

it.each([
  ['the first', ['-'], true],
  ['one after a day that may be skipped', ['xx', '?x-', '-'], true],
  ['one after an open day', ['xx', 'x-', '-'], false],
  ['one that was begun', ['xx', 'x-', 'x-'], true],
])('opens a day: %s', (_, days, opens) => {
  const path = journey(...days)
  const day = path.pathDays.at(-1)!
  expect(canGoToDay(path, day, false)).toBe(opens)
  expect(canGoToDay(path, day, true)).toBe(true)
})

it('lets activities be done one after the other', () => {
  const [day] = journey('x-x').pathDays
  expect([0, 1, 2, 3].map((id) => canGoToActivity(day!, { id }))).toEqual([true, true, false, false])
})
