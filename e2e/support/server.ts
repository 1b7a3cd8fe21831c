import { SERVER_PORT } from '../../scripts/ports.mjs'
import type { Push } from '../../server/account/pushes.ts'
import type { Fault, SeenRequest } from '../../server/testing/faults.ts'
import type { MadeMember, Wishes } from '../../server/testing/newMember.ts'
import type { SocketFault } from '../../server/testing/socketFaults.ts'

export const server = `http://localhost:${SERVER_PORT}`

/** A settled member of this test's own: nothing pops up, no code is asked. See `Wishes` for the rest. */
export async function newMember(wishes: Wishes = {}): Promise<MadeMember> {
  return ask('POST', '/test/members', wishes)
}

/**
 * Asks for a fault in the next reply to one member (or, before a sign-in, to an e-mail address):
 *
 *     await nextReply('/account/preference', { to: member, status: 500 })
 *     await nextReply('/account/context', { to: member, lost: 'reply' })
 */
export async function nextReply(path: string, { to, ...fault }: Fault & { to: MadeMember | string }) {
  await ask('POST', '/test/faults', { ...fault, path, to: addressOf(to) })
}

/** Closes, refuses or silences a member's live connections, or spoils the order of what they carry. */
export async function disturbSockets(to: MadeMember, fault: SocketFault) {
  await ask('POST', '/test/sockets', { to: to.id, fault })
}

/** Sends a frame to everybody who listens at a path, such as `/chat/group/5`. */
export async function sendFrame(room: string, frame: object) {
  await ask('POST', '/test/frames', { room, frame })
}

/** The cast answers by a clock that stands still in tests: only this member, since others run at the same time. */
export async function letCastAct(seconds: number, { id }: Pick<MadeMember, 'id'>) {
  await ask('POST', '/test/clock', { seconds, to: id })
}

/** Sends a push, and answers the tokens of the phones that get it. */
export async function sendPush(member: MadeMember, push: Push): Promise<string[]> {
  return ask('POST', '/test/pushes', { ...push, to: member.id })
}

/** The last push that the server has sent to the phones of a member. */
export async function lastPush({ id }: MadeMember): Promise<Push | undefined> {
  return (await ask<{ push?: Push }>('GET', `/test/pushes/${id}`)).push
}

/** The last code that went to an e-mail address or a phone number. */
export async function lastCode(address: string): Promise<string> {
  const path = `/test/codes/${encodeURIComponent(address)}`
  // The app may still be asking for it.
  for (let tries = 0; tries < 50; tries++) {
    const { code } = await ask<{ code?: string }>('GET', path)
    if (code) return code
    await new Promise((resolve) => setTimeout(resolve, 100))
  }
  throw new Error(`No code went to ${address}`)
}

/** The page on which the coach or therapist of an appointment is played. There is one once the member may join. */
export async function hostPageOf(appointmentId: number): Promise<string> {
  return (await ask<{ address: string }>('GET', `/test/videoRooms/session-${appointmentId}`)).address
}

/** What the server has answered to a member, oldest first: all of it, or the calls of one path. */
export async function requestsOf(member: MadeMember | string, path?: string): Promise<SeenRequest[]> {
  const all = await ask<SeenRequest[]>('GET', `/test/requests/${encodeURIComponent(addressOf(member))}`)
  return all.filter((request) => !path || request.path === path)
}

/** The user context as the server has it now. */
export async function contextOf(member: MadeMember): Promise<Record<string, unknown>> {
  return ask('POST', '/app/account/context', {}, { Session: member.session })
}

/** What a member does on another phone. */
export async function postAs<Answer>(
  { session }: Pick<MadeMember, 'session'>,
  path: string,
  body: object,
): Promise<Answer> {
  return ask('POST', `/app${path}`, body, { Session: session })
}

function addressOf(member: MadeMember | string) {
  return typeof member === 'string' ? member : member.email
}

async function ask<Answer>(method: string, path: string, body?: object, headers = {}): Promise<Answer> {
  const reply = await fetch(server + path, {
    method,
    headers: { 'Content-Type': 'application/json', ...headers },
    body: body && JSON.stringify(body),
  })
  const text = await reply.text()
  if (!reply.ok) throw new Error(`${method} ${path}: ${reply.status} ${text}`)
  return (text ? JSON.parse(text) : undefined) as Answer
}
