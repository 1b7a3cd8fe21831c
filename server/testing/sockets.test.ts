import { afterAll, expect, it, vi } from 'vitest'
import { LiveConnections } from '../../www/js/clientservices/core/liveConnections.ts'
import { Environment } from '../../www/js/clientservices/core/environmentService.ts'
import { service } from '../../www/js/foundation/reactive.ts'
import { membersIn, sendToRoom } from '../rooms.ts'
import { openApp } from './openApp.ts'
import { startTestServer } from './testServer.ts'

const server = await startTestServer()
afterAll(server.close)

it('keeps a member in a room through closed, silent and disorderly sockets', async () => {
  const member = await server.newMember()
  await openApp(server, member)
  Object.assign(service(Environment), { websocketURL: server.address.replace('http', 'ws') })
  const received: number[] = []
  const catchUp = vi.fn(async () => {})
  const connection = service(LiveConnections).to<{ number: number }>('/test/room', { pings: true })
  const stop = connection.read({ frame: ({ number }) => received.push(number), catchUp })
  const isBack = () => vi.waitUntil(() => connection.isOpen && membersIn('/test/room').includes(member.id))
  const send = (...numbers: number[]) => numbers.forEach((number) => sendToRoom('/test/room', { number }))
  const arrived = (...numbers: number[]) => vi.waitFor(() => expect(received.splice(0)).toEqual(numbers))

  await isBack()
  send(1, 2)
  await arrived(1, 2)
  await server.disturbSockets(member, 'repeated')
  send(3)
  await arrived(3, 3)
  await server.disturbSockets(member, 'swapped')
  send(4, 5)
  await arrived(5, 4)

  await server.disturbSockets(member, 'silent')
  send(6)
  await server.disturbSockets(member, 'closed')
  await vi.waitUntil(() => catchUp.mock.calls.length === 2)
  expect(received).toEqual([])
  await isBack()
  send(7)
  await arrived(7)

  await server.disturbSockets(member, 'refused')
  await vi.waitUntil(() => !connection.isOpen)
  service(LiveConnections).logout()
  stop()
  await vi.waitUntil(() => membersIn('/test/room').length === 0)
})
