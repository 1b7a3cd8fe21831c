import { afterAll, expect, it, vi } from 'vitest'
import type { RoomFrame } from '../../www/js/clientservices/sessions/loopbackFrames.ts'
import { addSession } from '../account/sessions.ts'
import { castId } from '../cast/cast.ts'
import { membersIn } from '../rooms.ts'
import { startTestServer } from '../testing/testServer.ts'
import { hostAddress } from './videoRooms.ts'

const server = await startTestServer()
afterAll(server.close)

it('lets a member in on another device, whose place the first one does not take back', async () => {
  const { id, session, appointmentIds } = await server.newMember({ appointments: [{ startsIn: 5 }] })
  const [appointment] = appointmentIds
  const passFor = async () => (await server.get(`/video/token/${appointment}`, session)).body.token as string
  const enter = (pass: string) => server.openSocket<RoomFrame>(`/video/rooms/${pass}`, session)
  const isOut = { isReplaced: true }

  const firstPass = await passFor()
  const first = await enter(firstPass)
  const second = await enter(await passFor())
  await vi.waitFor(() => expect(first.frames).toEqual([{ people: [] }, isOut]))
  first.socket.send('leave')
  // Its line was cut meanwhile.
  const late = await enter(firstPass)
  await vi.waitFor(() => expect(late.frames).toEqual([isOut]))
  expect(second.frames).toEqual([{ people: [] }])
  expect(membersIn(`/video/session-${appointment}`)).toEqual([id])
})

it('goes on for the coach when a member deletes their account in the middle', async () => {
  const { session, appointmentIds } = await server.newMember({ appointments: [{ startsIn: 5, with: 'Noa' }] })
  const [appointment] = appointmentIds
  const { token } = (await server.get(`/video/token/${appointment}`, session)).body
  const coach = hostAddress(`session-${appointment}`)!.split('/').at(-1)!
  const { frames } = await server.openSocket<RoomFrame>(`/video/rooms/${coach}`, addSession(castId('Noa')!))
  await server.openSocket(`/video/rooms/${token}`, session)
  await vi.waitUntil(() => frames.at(-1)?.people?.length)
  expect((await server.post('/account/deleteUser', { reason: null }, session)).status).toBe(204)
  await vi.waitFor(() => expect(frames.at(-1)).toMatchObject({ people: [{ isAway: true }] }))
})
