import { afterAll, expect, it } from 'vitest'
import { AppointmentsService } from '../../www/js/clientservices/careTeam/appointmentsService.ts'
import { GroupSessionService } from '../../www/js/clientservices/sessions/groupSessionService.ts'
import { retrieveUserContext } from '../../www/js/clientservices/memberSession/retrieveUserContext.ts'
import { service } from '../../www/js/foundation/reactive.ts'
import { openApp } from '../testing/openApp.ts'
import { startTestServer } from '../testing/testServer.ts'

const server = await startTestServer()
afterAll(server.close)

const DAY = 501

it('gives a member one place a day, also when a reply gets lost, and none in a full session', async () => {
  await openApp(server, await server.newMember())
  const sessions = service(GroupSessionService)
  const booked = async () => {
    await retrieveUserContext()
    return service(AppointmentsService)
      .getAppointmentContext()
      .appointments!.map(({ id }) => id)
  }

  const { data: offers } = await sessions.getAvailableGroupSessions(DAY)
  const full = offers.find(({ attendees }) => attendees!.filter(({ host }) => !host).length === 10)!
  await expect(sessions.claimGroupSession(full.id)).rejects.toMatchObject({
    status: 409,
    data: { code: 1025 },
  })

  const [first, second] = offers.filter(({ id }) => id !== full.id)
  await sessions.claimGroupSession(first!.id)
  await sessions.claimGroupSession(first!.id)
  expect(await booked()).toEqual([first!.id])
  await sessions.claimGroupSession(second!.id)
  expect(await booked()).toEqual([second!.id])
  expect((await sessions.getAvailableGroupSessions(DAY)).data).toEqual([])

  const { room } = service(AppointmentsService).getFullAppointmentObject(second!.id)!
  expect(room).toMatchObject({ groupId: expect.any(Number) })
  await sessions.unenrollFromGroupSession(second!.id)
  expect(await booked()).toEqual([])
})
