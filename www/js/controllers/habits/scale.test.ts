import { expect, it } from 'vitest'
import { flippedGoal, goalByTap, moveValue, removeValue } from './scale.ts'

const atLeast = (goalOrdinal: number) => ({ goalOrdinal, goalMinimized: false })
const atMost = (goalOrdinal: number) => ({ goalOrdinal, goalMinimized: true })

it.each([
  ['a lower value joins', atLeast(2), 4, 0, 0],
  ['a value leaves', atLeast(2), 4, 2, 3],
  ['the best one stays', atLeast(3), 4, 3, 3],
  ['the only one leaves', atLeast(0), 1, 0, 1],
  ['the only one comes back', atLeast(1), 1, 0, 0],
  ['a value leaves a limit', atMost(2), 4, 2, 1],
  ['a higher value joins a limit', atMost(0), 4, 3, 3],
  ['the best one stays within a limit', atMost(0), 4, 0, 0],
])('%s', (_, goal, values, tapped, expected) => {
  expect(goalByTap(goal, values, tapped)).toBe(expected)
})

it('turns the goal round and back, also where no value is left to meet it', () => {
  expect(flippedGoal(atLeast(0))).toEqual(atMost(-1))
  for (const goal of [atLeast(0), atLeast(2), atMost(3)]) expect(flippedGoal(flippedGoal(goal))).toEqual(goal)
})

it('keeps the goal on the scale when values go, and at its place when they move', () => {
  const values = (texts: string) => [...texts].map((valueString) => ({ valueString }))
  const habit = { name: '', ...atLeast(2), habitValues: values('abc') }
  moveValue(habit, 0, 2)
  moveValue(habit, 0, 3)
  expect([habit.habitValues, habit.goalOrdinal]).toEqual([values('bca'), 2])
  removeValue(habit, 0)
  removeValue(habit, 0)
  removeValue(habit, 0)
  expect(habit).toMatchObject({ goalOrdinal: 0, habitValues: [{ valueString: '' }] })
})
