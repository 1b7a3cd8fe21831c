import { afterAll, expect, it, vi } from 'vitest'
import { membersIn } from '../rooms.ts'
import { startTestServer } from '../testing/testServer.ts'

const server = await startTestServer()
afterAll(server.close)

it('lets a member in on another device, whose place the first one does not take back', async () => {
  const { id, session, appointmentIds } = await server.newMember({ appointments: [{ startsIn: 5 }] })
  const [appointment] = appointmentIds
  const passFor = async () => (await server.get(`/video/token/${appointment}`, session)).body.token as string
  const enter = (pass: string) => {
    const socket = new WebSocket(
      `${server.address.replace('http', 'ws')}/app/video/rooms/${pass}?token=${session}`,
    )
    const frames: unknown[] = []
    socket.onmessage = ({ data }) => frames.push(JSON.parse(data as string))
    return { socket, frames }
  }
  const isOut = { isReplaced: true }

  const firstPass = await passFor()
  const first = enter(firstPass)
  await vi.waitFor(() => expect(first.frames).toEqual([{ people: [] }]))
  const second = enter(await passFor())
  await vi.waitFor(() => expect(first.frames).toContainEqual(isOut))
  first.socket.send('leave')
  // Its line was cut meanwhile.
  const late = enter(firstPass)
  await vi.waitFor(() => expect(late.frames).toEqual([isOut]))
  expect(second.frames).toEqual([{ people: [] }])
  expect(membersIn(`/video/session-${appointment}`)).toEqual([id])
  for (const { socket } of [first, second, late]) socket.close()
})
