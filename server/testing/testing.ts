import type { FastifyInstance } from 'fastify'
import { sendPush, type Push } from '../account/pushes.ts'
import { open, startSession } from '../account/sessions.ts'
import { lastCodeTo } from '../ground/outbox.ts'
import { orderFault, requestsOf } from './faults.ts'
import { makeMember, type Wishes } from './newMember.ts'

/** Lets tests make members, read codes and ask for faults. `e2e/support/server.ts` calls it. */
export function letTestsDirect(http: FastifyInstance) {
  http.post('/test/members', open, async (request, reply) => {
    const member = await makeMember(request.body as Wishes)
    return { ...member, session: startSession(reply, member.id) }
  })
  http.post('/test/faults', open, async ({ body }) => orderFault(body as Parameters<typeof orderFault>[0]))
  http.get<{ Params: { to: string } }>('/test/codes/:to', open, ({ params }) => ({
    code: lastCodeTo(params.to),
  }))
  http.post('/test/pushes', open, async ({ body }) => {
    const { to, ...push } = body as Push & { to: number }
    return sendPush(to, push)
  })
  http.get<{ Params: { of: string } }>('/test/requests/:of', open, ({ params }) => requestsOf(params.of))
}
