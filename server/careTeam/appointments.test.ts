import { afterAll, expect, it, vi } from 'vitest'
import { AppointmentsService } from '../../www/js/clientservices/careTeam/appointmentsService.ts'
import { service } from '../../www/js/foundation/reactive.ts'
import { castId } from '../cast/cast.ts'
import { letTimePass } from '../cast/clock.ts'
import { openApp } from '../testing/openApp.ts'
import { startTestServer } from '../testing/testServer.ts'
import { addAppointment, appointmentsOf, withHost } from './appointments.ts'
import { leave } from './leaving.ts'

const server = await startTestServer()
afterAll(async () => {
  vi.useRealTimers()
  await server.close()
})

it('tells members of what they have booked, and of nothing that is only held for them', async () => {
  const member = await server.newMember({ appointments: [{ startsIn: 5 }] })
  const other = await server.newMember()
  const later = { hostId: castId('Ines')!, startTime: Date.now() + 9_000_000, duration: 60 }
  addAppointment({ ...later, memberIds: [member.id], lockedUntil: Date.now() + 60_000 })
  const circle = { appointmentType: 'GROUP_SESSION' as const, groupId: 12, memberIds: [member.id, other.id] }
  const groupSession = addAppointment({ ...later, ...circle })
  await openApp(server, member)
  const appointments = service(AppointmentsService)
  expect(appointments.getAppointmentContext().appointments?.map(({ id }) => id)).toEqual([
    ...member.appointmentIds,
    groupSession,
  ])
  // The feed knows the room, the appointment context the practitioner.
  expect(appointments.getFullAppointmentObject(groupSession)).toMatchObject({
    room: { groupId: 12 },
    practitioner: { firstName: 'Ines' },
    attendees: [{ host: true }, { accountId: member.id }, { accountId: other.id }],
  })
})

it('has a session that the sample member can join, whenever the app is tried', () => {
  const robin = castId('Robin')!
  const appointments = service(AppointmentsService)
  const start = Date.now()
  for (let minute = 0; minute < 400; minute++) {
    vi.setSystemTime(start + minute * 60_000)
    letTimePass(60)
    const open = appointmentsOf(robin).filter((kept) =>
      appointments.canStartAppointment(withHost(kept, robin)),
    )
    if (minute > 1) expect([minute, open.length > 0]).toEqual([minute, true])
    expect(appointmentsOf(robin).length).toBeLessThan(7)
  }
})

it('plans no further session with somebody whom the sample member has left', () => {
  const [robin, noa, ines] = ['Robin', 'Noa', 'Ines'].map((name) => castId(name)!) as [number, number, number]
  const hostsAfterHours = () => {
    vi.setSystemTime(Date.now() + 5 * 60 * 60_000)
    letTimePass(60)
    return appointmentsOf(robin)
      .filter(({ startTime }) => startTime > Date.now())
      .map(({ hostId }) => hostId)
  }
  leave(robin, noa)
  expect(new Set([...hostsAfterHours(), ...hostsAfterHours()])).toEqual(new Set([ines]))
  leave(robin, ines)
  expect([...hostsAfterHours(), ...hostsAfterHours()]).toEqual([])
})
