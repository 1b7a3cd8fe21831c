import type { FastifyInstance } from 'fastify'
import { lastPushTo, sendPush, type Push } from '../account/pushes.ts'
import { open, startSession } from '../account/sessions.ts'
import { lastCodeTo } from '../ground/outbox.ts'
import { letTimePass } from '../cast/clock.ts'
import { sendToRoom } from '../rooms.ts'
import { hostAddress } from '../sessions/videoRooms.ts'
import { orderFault, requestsOf } from './faults.ts'
import { makeMember, type Wishes } from './newMember.ts'
import { orderSocketFault, type SocketFault } from './socketFaults.ts'

/** Lets tests make members, read codes and ask for faults. `e2e/support/server.ts` calls it. */
export function letTestsDirect(http: FastifyInstance) {
  http.post('/test/members', open, async (request, reply) => {
    const member = await makeMember(request.body as Wishes)
    return { ...member, session: startSession(reply, member.id) }
  })
  http.post('/test/faults', open, async ({ body }) => orderFault(body as Parameters<typeof orderFault>[0]))
  http.post('/test/sockets', open, async ({ body }) => {
    const { to, fault } = body as { to: number; fault: SocketFault }
    orderSocketFault(to, fault)
  })
  http.post('/test/clock', open, async ({ body }) => {
    const { seconds, to } = body as { seconds: number; to: number }
    letTimePass(seconds, to)
  })
  http.post('/test/frames', open, async ({ body }) => {
    const { room, frame } = body as { room: string; frame: object }
    sendToRoom(room, frame)
  })
  http.get<{ Params: { to: string } }>('/test/codes/:to', open, ({ params }) => ({
    code: lastCodeTo(params.to),
  }))
  http.post('/test/pushes', open, async ({ body }) => {
    const { to, ...push } = body as Push & { to: number }
    return sendPush(to, push)
  })
  http.get<{ Params: { to: number } }>('/test/pushes/:to', open, ({ params }) => ({
    push: lastPushTo(Number(params.to)),
  }))
  http.get<{ Params: { room: string } }>('/test/videoRooms/:room', open, ({ params }) => ({
    address: hostAddress(params.room),
  }))
  http.get<{ Params: { of: string } }>('/test/requests/:of', open, ({ params }) => requestsOf(params.of))
}
