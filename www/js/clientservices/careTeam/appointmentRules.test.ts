import { expect, it } from 'vitest'
import { careTeamMember, offersChange, upcomingAppointments } from './appointmentRules.ts'
import type { Appointment, Organization, Practitioner } from './careTeam.ts'
import { openHomework } from './homeworkRules.ts'
import { refusalOfChange } from './rescheduleAppointment.ts'

const now = Date.now()
const session = (changes: Partial<Appointment>): Appointment => {
  return { id: 1, appointmentType: 'TELETHERAPY', startTime: now, duration: 50, ...changes }
}
const inMinutes = (minutes: number) => now + minutes * 60_000

it.each<[offered: boolean, Partial<Appointment>]>([
  [true, { appointmentType: 'COACHING', selfSchedulingStatus: 'INTAKE', startTime: inMinutes(46) }],
  [false, { appointmentType: 'COACHING', selfSchedulingStatus: 'INTAKE', startTime: inMinutes(44) }],
  [false, { appointmentType: 'COACHING', selfSchedulingStatus: 'FOLLOW_UP', startTime: inMinutes(99) }],
  [true, { selfSchedulingStatus: 'FOLLOW_UP' }],
  [false, {}],
  [true, { appointmentType: 'GROUP_SESSION' }],
  [false, { appointmentType: 'IN_PERSON', selfSchedulingStatus: 'INTAKE' }],
])('offers a change (%s) of %o', (offered, changes) => {
  expect(offersChange(session(changes))).toBe(offered)
})

it('lets the organization refuse a change of therapy, in its own words', () => {
  const refusal = (organization: Partial<Organization>, selfSchedulingStatus?: 'INTAKE' | 'FOLLOW_UP') =>
    refusalOfChange(session({ selfSchedulingStatus, practitioner: { organization } as Practitioner }))
  expect(refusal({ allowAppointmentIntakeUpdate: true }, 'INTAKE')).toBeUndefined()
  expect(refusal({ allowAppointmentIntakeUpdate: true }, 'FOLLOW_UP')).toBe('')
  expect(refusal({ appointmentFollowUpUpdateDenyMessage: 'Please call us' }, 'FOLLOW_UP')).toBe(
    'Please call us',
  )
  expect(refusal({ appointmentDenyMessage: 'Not here' })).toBe('Not here')
  expect(refusalOfChange(session({ appointmentType: 'COACHING' }))).toBeUndefined()
})

it('shows the host, the member’s own coach on an offer of a stranger, or else the practitioner', () => {
  const [coach, host] = [{ id: 1, coach: true }, { id: 2 }] as [Practitioner, Practitioner]
  const offer = session({ appointmentType: 'GROUP_SESSION', attendees: [{ host: true, practitionerId: 2 }] })
  expect(careTeamMember(offer, [coach, host], true)).toBe(host)
  expect(careTeamMember(offer, [coach], true)).toBe(coach)
  expect(careTeamMember({ ...offer, practitioner: host }, [coach], false)).toBe(host)
})

it('lists a series until it is cancelled, and the newest task first', () => {
  const series = { repeating: true, startTime: inMinutes(5) }
  const list = [
    session({ id: 1, startTime: inMinutes(9) }),
    session({ id: 2, ...series, cancelTime: null }),
    session({ id: 3, ...series, cancelTime: now - 1 }),
  ]
  expect(upcomingAppointments(list).map(({ id }) => id)).toEqual([2, 1])

  const tasks = [
    { requestDate: 5 },
    { requestDate: 7 },
    { requestDate: 5 },
    { requestDate: 9, finishedAt: 9 },
  ]
  const ids = openHomework(tasks.map((task, id) => ({ id, ...task }))).map(({ id }) => id)
  expect(ids).toEqual([1, 2, 0])
})
