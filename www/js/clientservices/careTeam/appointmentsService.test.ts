import { beforeEach, expect, it } from 'vitest'
import { forgetServices, service } from '../../foundation/reactive.ts'
import { plainStore } from '../../platform/plainStore.ts'
import { FeedService } from '../home/feedService.ts'
import { AppointmentsService } from './appointmentsService.ts'
import type { Appointment } from './careTeam.ts'

const MINUTE = 60_000

beforeEach(() => {
  forgetServices()
  plainStore.remove('isActiveTelehealthSession')
})

function appointment(appointmentType: Appointment['appointmentType'], startsInMinutes: number): Appointment {
  return { id: 1, appointmentType, startTime: Date.now() + startsInMinutes * MINUTE, duration: 30 }
}

it.each<[Appointment['appointmentType'], startsIn: number, canStart: boolean]>([
  ['TELETHERAPY', 11, false],
  ['TELETHERAPY', 9, true],
  ['COACHING', -44, true],
  ['COACHING', -46, false],
  ['GROUP_SESSION', -29, true],
  ['GROUP_SESSION', -31, false],
  ['IN_PERSON', 0, false],
])('joins %s that starts in %i minutes: %s', (type, startsIn, canStart) => {
  expect(service(AppointmentsService).canStartAppointment(appointment(type, startsIn))).toBe(canStart)
})

it('joins no second session beside one that runs', () => {
  plainStore.set('isActiveTelehealthSession', 'true')
  expect(service(AppointmentsService).canStartAppointment(appointment('COACHING', 0))).toBe(false)
})

it('puts an appointment together from the feed and the appointment context', () => {
  const appointments = service(AppointmentsService)
  const booked = { ...appointment('COACHING', 0), roomId: 'blue' }
  const room = { roomType: 'TWILIO', groupId: 5 } as const
  appointments.setAppointmentContext({ appointments: [booked] })
  service(FeedService).setFeedContext({
    feedItems: [{ type: 'appointment', appointment: { ...booked, roomId: undefined, room } }],
  })
  expect(appointments.getFullAppointmentObject(1)).toEqual({ ...booked, room })
  expect(appointments.getFullAppointmentObject(2)).toBeNull()
})
