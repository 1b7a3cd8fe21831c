import type { FastifyInstance } from 'fastify'
import type { Subsystem } from '../subsystem.ts'

/** The catalogue of exercises. There are none yet. */
export const meditations: Subsystem = {
  routes(app: FastifyInstance) {
    app.get('/meditations', () => [])
    app.get('/meditations/preferences', () => [])
  },
}
