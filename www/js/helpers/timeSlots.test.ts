/*
 * Checks that the same four times, given out of order, fall into different days depending on the
 * zone in force.
 */
import { expect, it } from 'vitest'
import { formatDate, setDateZone, zoneAbbreviation } from './dates.ts'
import { groupTimeSlotsByDay } from './timeSlots.ts'

const times = [
  '2027-03-15T13:00:00.000Z',
  '2027-03-13T14:00:00.000Z',
  // The clocks of New York go forward in the night between them.
  '2027-03-14T13:00:00.000Z',
  '2027-03-15T03:30:00.000Z',
]

// 03:30 UTC on the 15th is still 23:30 on the 14th in New York, but 12:30 on the 15th in Tokyo.
it.each([
  ['America/New_York', ['13 9:00 EST', '14 9:00 EDT 23:30 EDT', '15 9:00 EDT']],
  // Another day for the same times.
  ['Asia/Tokyo', ['13 23:00 GMT+9', '14 22:00 GMT+9', '15 12:30 GMT+9 22:00 GMT+9']],
])('groups free times by the days of %s', (zone, expected) => {
  setDateZone(zone)
  const days = groupTimeSlotsByDay(times)
  const shown = days.map(({ date, slots }) =>
    [date.slice(-2), ...slots.map((slot) => `${formatDate(slot, 'H:mm')} ${zoneAbbreviation(slot)}`)].join(
      ' ',
    ),
  )
  expect(shown).toEqual(expected)
  // Grouping may reorder the times but must not lose, repeat or rewrite one.
  expect(days.flatMap(({ slots }) => slots).sort()).toEqual([...times].sort())
  expect(groupTimeSlotsByDay([])).toEqual([])
})
