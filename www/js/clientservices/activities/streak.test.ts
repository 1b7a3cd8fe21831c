/*
 * Runs nextStreak for a fixed today, 2024-03-10, with counts as text; a future or unreadable last
 * day must leave the count as it was.
 */
import { expect, it } from 'vitest'
import { nextStreak } from './streak.ts'

it.each([
  ['the first day', undefined, undefined, '1'],
  ['once more today', '2024-03-10', '4', '4'],
  ['the next day', '2024-03-09', '4', '5'],
  ['the next day, without a count', '2024-03-09', undefined, '1'],
  ['after days without anything', '2024-03-07', '12', '1'],
  ['a day in the future', '2024-03-12', '3', '3'],
  ['a day that cannot be read', 'NaN-NaN-NaN', '3', '3'],
])('counts days in a row: %s', (_, lastDay, count, next) => {
  expect(nextStreak('2024-03-10', lastDay, count)).toBe(next)
})
