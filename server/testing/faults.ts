import { setTimeout as wait } from 'node:timers/promises'
import type { FastifyInstance, FastifyRequest } from 'fastify'
import { endSessions, startSession } from '../account/sessions.ts'
import { field } from '../ground/input.ts'
import { Refusal } from '../ground/refusal.ts'
import { laidOver } from './newMember.ts'

/** What a test asks of the next reply to one member. */
export interface Fault {
  /** Answered in place of the server, which does nothing. */
  status?: number
  body?: unknown
  /** Milliseconds by which the reply comes late. */
  delay?: number
  /** The connection breaks before the server gets the request, or after it has done its work. */
  lost?: 'request' | 'reply'
  /** `ended` answers 401; `invalidated` answers as usual, with the header that ends the session. */
  session?: 'ended' | 'invalidated' | 'renewed'
  /** How many replies; one when absent. */
  times?: number
}

interface Order extends Fault {
  to: string
  path: string
}

export interface SeenRequest {
  method: string
  path: string
  body: unknown
  status: number
}

const orders: Order[] = []
const seen = new Map<string, SeenRequest[]>()

export function orderFault(order: Order) {
  orders.push({ ...order, to: order.to.toLowerCase(), times: order.times ?? 1 })
}

/** What reached the server from a member and was answered, oldest first. */
export function requestsOf(address: string) {
  return seen.get(address.toLowerCase()) ?? []
}

export function letTestsInterfere(http: FastifyInstance) {
  const running = new WeakMap<FastifyRequest, Fault>()

  // Browsers send a request again by themselves when a connection they had used before breaks.
  http.server.prependListener('request', (_, reply) => reply.setHeader('Connection', 'close'))

  http.addHook('preHandler', async (request, reply) => {
    const order = takeOrder(request)
    if (!order) return
    running.set(request, order)
    const { lost, session, status, body } = order
    if (lost === 'request') {
      reply.hijack()
      request.raw.socket.destroy()
    } else if (session === 'ended') {
      endSessions(request.member.id)
      throw new Refusal(401)
    } else if (status) {
      return reply.code(status).send(body ?? {})
    }
  })

  http.addHook('preSerialization', async (request, _reply, payload) => laidOver(request, payload))

  http.addHook('onSend', async (request, reply, payload) => {
    note(request, reply.statusCode)
    const { delay = 0, lost, session } = running.get(request) ?? {}
    if (session === 'renewed') startSession(reply, request.member.id, request.signIn)
    if (session === 'invalidated') {
      endSessions(request.member.id)
      reply.header('Session-Invalidated', 'true')
    }
    await wait(delay)
    if (lost === 'reply') request.raw.socket.destroy()
    return payload
  })
}

function note(request: FastifyRequest, status: number) {
  const { method, body } = request
  const address = addressOf(request)
  seen.set(address, [...requestsOf(address), { method, path: pathOf(request), body, status }])
}

function takeOrder(request: FastifyRequest) {
  const to = addressOf(request)
  const path = pathOf(request)
  const order = orders.find((order) => order.times && order.to === to && order.path === path)
  if (order) order.times!--
  return order
}

function pathOf(request: FastifyRequest) {
  return request.url.replace(/\?.*/, '').replace(/^\/app/, '')
}

/** The member behind a request; before a sign-in, the address it names. */
function addressOf(request: FastifyRequest) {
  const named = field(request, 'email') ?? request.bareText
  return (request.member?.email ?? String(named)).toLowerCase()
}
