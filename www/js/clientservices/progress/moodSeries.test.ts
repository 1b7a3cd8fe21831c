import { expect, it } from 'vitest'
import type { HabitData } from '../habits/habit.ts'
import { dayNumber, dayString, startOfDay } from './chartDays.ts'
import { moodAverages, moodDays, moodPoints, moodTrend } from './moodSeries.ts'

function moodsOn(days: Record<string, [time: string, value?: number][]>): HabitData {
  const entry = (day: string, [time, valueInt]: [string, number?]) => ({
    habitValueId: 1,
    recordedAt: 0,
    experiencedAt: +new Date(`${day}T${time}`),
    valueInt,
  })
  return Object.fromEntries(
    Object.entries(days).map(([day, moods]) => [day, { 1: moods.map((mood) => entry(day, mood)) }]),
  )
}

it('places each mood at its day and the time on the clock, also when the clocks change', () => {
  const data = moodsOn({
    '2026-03-09': [['12:00', 4]],
    // The night of this day is an hour short.
    '2026-03-08': [
      ['18:00', 7],
      ['06:00', 1],
    ],
    '2026-03-01': [['12:00', 5]],
    '2026-02-01': [['12:00', 5]],
    '2026-03-20': [['12:00', 2]],
    '2026-03-21': [['12:00', 3]],
  })
  const start = dayNumber('2026-03-05')
  const points = moodPoints(data, moodDays(data), start, start + 6)
  // One more on each side: the line runs on to them.
  expect(points.map(({ place, value }) => [place - start, value])).toEqual([
    [-3.5, 5],
    [3.25, 1],
    [3.75, 7],
    [4.5, 4],
    [15.5, 2],
  ])
  expect(dayString(start + 4)).toBe('2026-03-09')
  expect(startOfDay(start + 4).toString()).toContain('Mon Mar 09 2026 00:00:00 GMT-0400')
})

it('rounds the mean of a day to a step of the scale, halves to the lighter one', () => {
  const data = moodsOn({
    '2026-03-01': [
      ['08:00', 6],
      ['09:00', 7],
    ],
    '2026-03-02': [['08:00']],
    '2026-03-03': [['08:00', 2]],
  })
  expect(moodAverages(data)).toEqual({ '2026-03-01': 7, '2026-03-03': 2 })
})

it.each([
  [5, 4, 3, 'lighter'],
  [3, 4, 3, 'heavier'],
  [4, 4, 3, 'alike'],
  [5, 4, 2, undefined],
])('finds a week of %s after one of %s with moods on %s days %s', (latest, before, days, trend) => {
  const moodsFrom = (day: number, value: number, count: number) =>
    Array.from({ length: count }, (_, index) => [`2026-03-${day + index}`, [['08:00', value]]])
  const data = moodsOn(Object.fromEntries([...moodsFrom(10, before, days), ...moodsFrom(17, latest, 3)]))
  expect(moodTrend(data, dayNumber('2026-03-19'))).toBe(trend)
})
