/*
 * Checks that sessions are filtered by coach, sorted by start and grouped by the local day, using
 * four sessions given out of order.
 */
import { expect, test } from 'vitest'
import type { Appointment } from '../../clientservices/careTeam/careTeam.ts'
import { setDateZone } from '../../helpers/dates.ts'
import { sessionTimes } from './sessionTimes.ts'

/**
 * The host comes second, so it must be found by its flag and not by its position.
 */
const session = (id: number, time: string, practitionerId?: number): Appointment => ({
  ...{ id, appointmentType: 'GROUP_SESSION', startTime: Date.parse(time), duration: 45 },
  attendees: practitionerId ? [{ host: false }, { host: true, practitionerId }] : [],
})
/**
 * Session 4 begins at 03:00 UTC on 2 March, which is 10 PM on 1 March in New York. Having no host,
 * it counts among the other coaches.
 */
const offered = [
  session(1, '2027-03-02T18:00Z', 7),
  session(2, '2027-03-01T12:30Z', 8),
  session(3, '2027-03-01T09:00Z', 7),
  session(4, '2027-03-02T03:00Z'),
]

test.each([
  [undefined, ['2027-03-01: 3 4:00 AM EST, 2 7:30 AM EST, 4 10:00 PM EST', '2027-03-02: 1 1:00 PM EST']],
  ['OWN_COACH' as const, ['2027-03-01: 3 4:00 AM EST', '2027-03-02: 1 1:00 PM EST']],
  ['OTHER_COACHES' as const, ['2027-03-01: 2 7:30 AM EST, 4 10:00 PM EST']],
])('offers the sessions of %s by the day where the member is', (filter, expected) => {
  setDateZone('America/New_York')
  const days = sessionTimes(offered, filter, 7)
  expect(
    days.map(
      ({ day, options }) => `${day}: ${options.map(({ value, name }) => `${value} ${name}`).join(', ')}`,
    ),
  ).toEqual(expected)
})
