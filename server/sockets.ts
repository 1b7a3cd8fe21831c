import type { FastifyInstance } from 'fastify'
import { WebSocketServer, type WebSocket } from 'ws'
import { memberById } from './account/members.ts'
import { findSession } from './account/sessions.ts'
import { joinRoom } from './rooms.ts'
import { subsystems } from './subsystems.ts'
import { letTestsDisturb, refusesSockets } from './testing/socketFaults.ts'

/** Live connections name the session in their address: browsers send no headers of ours with them. */
export function acceptSockets(app: FastifyInstance, testing = false) {
  const sockets = new WebSocketServer({ noServer: true })
  app.server.on('upgrade', (request, connection, head) => {
    const { pathname, searchParams } = new URL(request.url!, 'http://localhost')
    const session = findSession(searchParams.get('token') ?? '')
    if (!session) return connection.end('HTTP/1.1 401 Unauthorized\r\n\r\n')
    const member = memberById(session.memberId)!
    if (testing && refusesSockets(member)) return connection.end('HTTP/1.1 503 Service Unavailable\r\n\r\n')
    const path = pathname.replace(/^\/app/, '')
    const open = subsystems()
      .map((subsystem) => subsystem.connect?.(path, member))
      .concat(testing && path.startsWith('/test/') ? (socket) => joinRoom(path, socket, member) : undefined)
      .find(Boolean)
    if (!open) return connection.end('HTTP/1.1 404 Not Found\r\n\r\n')
    sockets.handleUpgrade(request, connection, head, (socket) => {
      if (testing) letTestsDisturb(socket, member)
      answerPings(socket)
      open(socket)
    })
  })
  app.addHook('onClose', () => {
    sockets.clients.forEach((socket) => socket.terminate())
    sockets.close()
  })
}

function answerPings(socket: WebSocket) {
  socket.on('message', (text: Buffer) => {
    if (String(text) === 'ping') socket.send('pong')
  })
}
