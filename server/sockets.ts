import type { FastifyInstance } from 'fastify'
import { WebSocketServer } from 'ws'
import { memberById } from './account/members.ts'
import { findSession } from './account/sessions.ts'
import { subsystems } from './subsystems.ts'

/** Live connections name the session in their address: browsers send no headers of ours with them. */
export function acceptSockets(app: FastifyInstance) {
  const sockets = new WebSocketServer({ noServer: true })
  app.server.on('upgrade', (request, connection, head) => {
    const { pathname, searchParams } = new URL(request.url!, 'http://localhost')
    const session = findSession(searchParams.get('token') ?? '')
    if (!session) return connection.end('HTTP/1.1 401 Unauthorized\r\n\r\n')
    const member = memberById(session.memberId)!
    const path = pathname.replace(/^\/app/, '')
    const open = subsystems()
      .map((subsystem) => subsystem.connect?.(path, member))
      .find(Boolean)
    if (!open) return connection.end('HTTP/1.1 404 Not Found\r\n\r\n')
    sockets.handleUpgrade(request, connection, head, open)
  })
  app.addHook('onClose', () => sockets.close())
}
