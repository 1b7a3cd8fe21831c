/*
 * Checks that times survive the way to a 12-hour clock and back, midnight and noon included.
 */
import { expect, test } from 'vitest'
import { fromClock, toClock } from './clock.ts'

test.each([
  ['00:15', '12:15 AM'],
  ['07:05', '7:05 AM'],
  ['12:00', '12:00 PM'],
  ['19:05', '7:05 PM'],
  ['23:59', '11:59 PM'],
])('%s is %s, and back', (time, shown) => {
  // For "00:15", 0 % 12 is 0 and becomes 12; on the way back 12 % 12 gives 0.
  const clock = toClock(time)!
  expect(`${clock.hour}:${clock.minutes} ${clock.half}`).toBe(shown)
  expect(fromClock(clock)).toBe(time)
})

test('a single digit of the hour is enough, a missing colon is not', () => {
  expect(toClock('7:05')).toEqual({ hour: 7, minutes: '05', half: 'AM' })
  expect(toClock('0705')).toBeUndefined()
})
