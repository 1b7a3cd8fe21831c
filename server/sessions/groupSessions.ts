import type { FastifyInstance } from 'fastify'
import type { Subsystem } from '../subsystem.ts'

/** Sessions with a coach that belong to a day of a journey. Nobody offers any yet. */
export const groupSessions: Subsystem = {
  routes(app: FastifyInstance) {
    app.get('/account/groupSession', async () => [])
  },
}
