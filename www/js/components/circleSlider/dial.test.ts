import { expect, it } from 'vitest'
import { valueAt } from './dial.ts'

/** Degrees, clockwise from the top. */
const at = (degrees: number) => {
  const angle = (degrees * Math.PI) / 180
  return valueAt(100 * Math.sin(angle), -100 * Math.cos(angle))
}

it.each([
  ['the lower left end', 225, 0],
  ['the last place of 0', 238, 0],
  ['the first place of 1', 239, 1],
  ['the top', 0, 5],
  ['the right', 90, 8],
  ['the lower right end', 135, 10],
])('finds the value at %s', (_, degrees, value) => {
  expect(Math.round(at(degrees)!)).toBe(value)
})

it('finds none in the gap and in the very middle', () => {
  expect([at(136), at(180), at(224), valueAt(0, 0)]).toEqual([undefined, undefined, undefined, undefined])
})
