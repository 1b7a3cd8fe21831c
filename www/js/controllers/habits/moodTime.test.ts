import { expect, it } from 'vitest'
import { allowedMoodTime } from './moodTime.ts'

const now = new Date(2027, 2, 30, 10)
const day = (date: number, hour = 0, minute = 0) => new Date(2027, 2, date, hour, minute)
const old = +new Date(2026, 0, 1)

it.each([
  ['any of the last days', day(25, 14, 30), old, { time: day(25, 14, 30) }],
  ['the earliest one', day(24), old, { time: day(24) }],
  ['one before', day(20, 8), old, { time: day(24), warning: 'MOOD_DATE_IN_PAST_WARNING' }],
  [
    'one before the account',
    day(29, 9),
    +day(29, 15),
    { time: day(29, 15), warning: 'MOOD_DATE_BEFORE_CREATION' },
  ],
  ['the future', day(30, 11), old, {}],
])('takes %s', (_, picked, createdAt, allowed) =>
  expect(allowedMoodTime(picked, createdAt, now)).toEqual(allowed),
)
