import type { FastifyInstance } from 'fastify'
import type { Subsystem } from '../subsystem.ts'
import { catalogue } from './catalogue.ts'
import { relaxMedia } from './media.ts'
import { options } from './options.ts'

const exercises: Subsystem = {
  routes(app: FastifyInstance) {
    app.get('/meditations', () => catalogue)
    app.get('/meditations/preferences', () => Object.values(options))
  },
}

/** The catalogue of exercises, and what they play. */
export const meditations = [exercises, relaxMedia]
