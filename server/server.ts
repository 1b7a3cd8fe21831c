import type { FastifyInstance } from 'fastify'
import { CONTENT_PORT, SERVER_HOST, SERVER_PORT } from '../scripts/ports.mjs'
import { hashQuickly } from './account/passwords.ts'
import { checkSessions, open } from './account/sessions.ts'
import { startClock, stopClock } from './cast/clock.ts'
import { contentCollections } from './collections/contentCollections.ts'
import { prepareDatabase } from './firstData.ts'
import { openDatabase } from './ground/database.ts'
import { createHttp } from './ground/http.ts'
import { acceptSockets } from './sockets.ts'
import { schema, subsystems } from './subsystems.ts'
import { letTestsInterfere } from './testing/faults.ts'
import { letTestsDirect } from './testing/testing.ts'

interface ServerOptions {
  /** Everything stays in memory when there is none. */
  file?: string
  /** 0 takes any free port. */
  port?: number
  contentPort?: number
  /** Lets tests make members and ask for faults. */
  testing?: boolean
}

/** Starts the app's interface under `/app` and the content collections under `/v1`. */
export async function startServer({
  file,
  port = SERVER_PORT,
  contentPort = CONTENT_PORT,
  testing,
}: ServerOptions) {
  if (testing) hashQuickly()
  openDatabase(file, schema())
  await prepareDatabase()

  const app = await serve('/app', (app) => {
    if (testing) letTestsInterfere(app)
    app.get('/health', open, () => 'ok')
    subsystems().forEach((subsystem) => subsystem.routes?.(app))
  })
  const content = await serve('/v1', (content) => {
    if (testing) letTestsInterfere(content)
    contentCollections(content)
  })
  acceptSockets(app, testing)
  if (testing) letTestsDirect(app)
  startClock(testing)
  subsystems().forEach((subsystem) => subsystem.live?.())
  // Other devices get in only when a phone was told to ask this computer by its name.
  const host = SERVER_HOST === 'localhost' ? SERVER_HOST : '::'
  return {
    address: await app.listen({ port, host }),
    contentAddress: await content.listen({ port: contentPort, host }),
    close() {
      stopClock()
      return Promise.all([app.close(), content.close()])
    },
  }
}

async function serve(prefix: string, addRoutes: (http: FastifyInstance) => void) {
  const http = await createHttp()
  checkSessions(http)
  await http.register(async (scope) => addRoutes(scope), { prefix })
  return http
}
