import { expect, it } from 'vitest'
import { goalBorder, knobPlace, knobSize, positionAt } from './track.ts'

const toReach = { goalOrdinal: 2, goalMinimized: false }
const notToPass = { goalOrdinal: 0, goalMinimized: true }

it('divides the bar at the goal and puts the knob in the middle of its step', () => {
  expect(goalBorder(toReach, 4)).toBeCloseTo(0.55)
  expect(goalBorder(notToPass, 4)).toBeCloseTo(0.325)
  expect(goalBorder({ goalOrdinal: -1, goalMinimized: true }, 4)).toBeCloseTo(0.1)
  expect([0, 3].map((position) => knobPlace(position, 4))).toEqual([0.05, expect.closeTo(0.6625)])
})

it.each([
  [-0.2, 0],
  [0.09, 0],
  [0.1, 1],
  [0.56, 3],
  [1, 4],
  [1.5, 4],
])('finds at %f position %i', (place, position) => expect(positionAt(place, 4)).toBe(position))

it('makes the knob small enough for many steps', () => {
  expect(knobSize(300, 4)).toBe(30)
  expect(knobSize(300, 12)).toBeCloseTo(19.2)
  expect(knobSize(300, 4, 0)).toBe(30)
})
