import { expect, it } from 'vitest'
import {
  daysInSight,
  earlierFirstDay,
  goToDay,
  moveView,
  openView,
  selectDay,
  selectedDay,
} from './chartView.ts'

const today = 1000
const open = (age: number) => openView(today - age, today)

it.each([
  [0, 1, 0],
  [3, 4, 3],
  [7, 8, 6],
  [30, 31, 6],
  [45, 31, 6, 46],
  [60, 31, 6, 61],
  [100, 31, 6, 61, 91, 101],
])(
  'opens on today for an account of %i days, and grows back to its first',
  (age, length, place, ...longer) => {
    const view = open(age)
    expect([today - view.firstDay + 1, view.activeDay, selectedDay(view)]).toEqual([length, place, today])
    for (const days of longer) {
      view.firstDay = earlierFirstDay(view)!
      expect(today - view.firstDay + 1).toBe(days)
    }
    expect(earlierFirstDay(view)).toBeUndefined()
  },
)

it('moves the days through the selected place, and stops at both ends', () => {
  const view = open(100)
  moveView(view, 3)
  expect(selectedDay(view)).toBe(today - 3)
  moveView(view, -50)
  expect(selectedDay(view)).toBe(today)
  moveView(view, 50)
  expect(daysInSight(view)).toEqual([0, 1, 2, 3, 4, 5, 6].map((place) => view.firstDay + place))

  const young = open(2)
  moveView(young, 1)
  expect([young.currentLocation, daysInSight(young).length]).toEqual([today - 2, 7])
})

it('selects what was tapped: also a day of which only a part is in sight, but none that has not come', () => {
  const view = open(100)
  moveView(view, 3)
  moveView(view, -0.5)
  const [first, last] = [daysInSight(view)[0]!, daysInSight(view).at(-1)!]
  selectDay(view, last)
  expect([view.activeDay, selectedDay(view)]).toEqual([7, last])
  selectDay(view, first + 3)
  expect(selectedDay(view)).toBe(first + 3)

  const young = open(2)
  selectDay(young, today + 1)
  expect(selectedDay(young)).toBe(today)
})

it('selects the very day that was tapped, wherever the days have come to rest', () => {
  for (const [left, right] of [
    [3.4, 0],
    [5, -1.3],
    [2.7, 0.01],
    [6, -0.999],
  ] as const) {
    const view = open(100)
    moveView(view, left)
    moveView(view, right)
    for (const day of daysInSight(view)) {
      selectDay(view, day)
      expect(selectedDay(view)).toBe(day)
    }
  }
})

it('keeps the last selection when the selected place has no day', () => {
  const view = { ...open(100), activeDay: 7 }
  expect(selectedDay(view)).toBeUndefined()
})

it('brings a day into sight that the keyboard asks for', () => {
  const view = open(100)
  moveView(view, 2.4)
  for (const day of [today - 20, today - 9, today + 5]) {
    goToDay(view, day)
    expect(selectedDay(view)).toBe(Math.min(day, today))
    expect(daysInSight(view)).toHaveLength(7)
  }
})
