import { WebSocket } from 'ws'
import { startServer } from '../server.ts'
import type { Fault } from './faults.ts'
import type { MadeMember, Wishes } from './newMember.ts'
import type { SocketFault } from './socketFaults.ts'

/** A server in memory for one test file, and the ways to talk to it. */
export async function startTestServer() {
  const { address, contentAddress, close } = await startServer({ port: 0, contentPort: 0, testing: true })

  async function send(method: string, path: string, body?: unknown, session = '') {
    const reply = await fetch(address + path, {
      method,
      headers: { 'Content-Type': 'application/json', ...(session && { Session: session }) },
      body: typeof body === 'string' ? body : JSON.stringify(body),
    })
    const text = await reply.text()
    return {
      status: reply.status,
      body: text ? JSON.parse(text) : undefined,
      session: reply.headers.get('Session')?.match(/=([^;]+);/)?.[1],
      isInvalidated: reply.headers.has('Session-Invalidated'),
    }
  }

  /** A live connection, with all frames that it has carried. */
  async function openSocket<Frame>(path: string, session: string) {
    const socket = new WebSocket(`${address.replace('http', 'ws')}/app${path}?token=${session}`)
    const frames: Frame[] = []
    socket.on('message', (text: Buffer) => frames.push(JSON.parse(String(text)) as Frame))
    await new Promise((resolve) => socket.on('open', resolve))
    return { socket, frames }
  }

  return {
    openSocket,
    address,
    contentAddress,
    close,
    /** Paths as the app knows them, without `/app`. A text is sent bare. */
    post: (path: string, body?: unknown, session?: string) => send('POST', `/app${path}`, body, session),
    put: (path: string, body?: unknown, session?: string) => send('PUT', `/app${path}`, body, session),
    delete: (path: string, session?: string) => send('DELETE', `/app${path}`, undefined, session),
    get: (path: string, session?: string) => send('GET', `/app${path}`, undefined, session),
    contextOf: async (session = '') => (await send('POST', '/app/account/context', {}, session)).body,
    newMember: async (wishes: Wishes = {}): Promise<MadeMember> =>
      (await send('POST', '/test/members', wishes)).body,
    nextReply: (path: string, to: MadeMember, fault: Fault) =>
      send('POST', '/test/faults', { ...fault, path, to: to.email }),
    disturbSockets: (to: MadeMember, fault: SocketFault) =>
      send('POST', '/test/sockets', { to: to.id, fault }),
  }
}
