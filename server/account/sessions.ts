import { createHash, randomBytes } from 'node:crypto'
import { EventEmitter } from 'node:events'
import type { FastifyInstance, FastifyReply } from 'fastify'
import { row, run } from '../ground/database.ts'
import { DAY } from '../ground/days.ts'
import { Refusal } from '../ground/refusal.ts'
import type { Subsystem } from '../subsystem.ts'
import { memberById, type Member } from './members.ts'

declare module 'fastify' {
  interface FastifyRequest {
    member: Member
    /** The sign-in that the request belongs to: the tokens it was renewed to share it. */
    signIn: string
  }
  interface FastifyContextConfig {
    /** Answers without a session too. `request.member` is set only when there is one. */
    open?: boolean
  }
}

/** The options of a route that answers without a session too. */
export const open = { config: { open: true } }

const LIFETIME = 90 * DAY

/** Tokens are kept as digests, so that the database signs nobody in. */
export const sessions: Subsystem = {
  tables: `
    CREATE TABLE IF NOT EXISTS sessions (
      digest TEXT PRIMARY KEY,
      signIn TEXT NOT NULL,
      memberId INTEGER NOT NULL REFERENCES members ON DELETE CASCADE,
      issuedAt INTEGER NOT NULL
    );
  `,
}

function digestOf(token: string) {
  return createHash('sha256').update(token).digest('hex')
}

/** Hands out a token in the reply's `Session` header; a renewal goes on with the same sign-in. */
export function startSession(
  reply: FastifyReply,
  memberId: number,
  signIn = randomBytes(16).toString('hex'),
) {
  const token = addSession(memberId, signIn)
  reply.header('Session', `token=${token};expires=${new Date(Date.now() + LIFETIME).toISOString()}`)
  return token
}

/** Answers its token. */
export function addSession(memberId: number, signIn = randomBytes(16).toString('hex')) {
  const token = randomBytes(32).toString('base64url')
  run`INSERT INTO sessions (digest, signIn, memberId, issuedAt)
    VALUES (${digestOf(token)}, ${signIn}, ${memberId}, ${Date.now()})`
  return token
}

/** For what lives on between requests, such as sockets. */
export const sessionEnds = new EventEmitter<{ end: [] }>()

export function endSession(signIn: string) {
  run`DELETE FROM sessions WHERE signIn = ${signIn}`
  sessionEnds.emit('end')
}

/** Everywhere, except in the sign-in named. */
export function endSessions(memberId: number, except = '') {
  run`DELETE FROM sessions WHERE memberId = ${memberId} AND signIn <> ${except}`
  sessionEnds.emit('end')
}

export function findSession(token: string) {
  return row<{ signIn: string; memberId: number; issuedAt: number }>`
    SELECT signIn, memberId, issuedAt FROM sessions
    WHERE digest = ${digestOf(token)} AND issuedAt > ${Date.now() - LIFETIME}`
}

export function checkSessions(http: FastifyInstance) {
  http.decorateRequest('member')
  http.decorateRequest('signIn', '')
  http.addHook('onRequest', async (request, reply) => {
    if (request.is404) return
    const token = request.headers.session
    const session = findSession(String(token))
    if (session) {
      request.member = memberById(session.memberId)!
      request.signIn = session.signIn
      // The old token lives on: a reply with the new one may be lost on its way.
      if (session.issuedAt < Date.now() - DAY) startSession(reply, session.memberId, session.signIn)
    } else if (!request.routeOptions.config.open) {
      throw new Refusal(401)
    } else if (token) {
      reply.header('Session-Invalidated', 'true')
    }
  })
}
