import { createReadStream, statSync } from 'node:fs'
import type { FastifyInstance } from 'fastify'
import { SERVER_PORT } from '../../scripts/ports.mjs'
import { open } from '../account/sessions.ts'
import { Refusal } from '../ground/refusal.ts'
import type { Subsystem } from '../subsystem.ts'

const TYPES = {
  'lesson-the-smoke-alarm.mp3': 'audio/mpeg',
  'lesson-a-minute-for-your-shoulders.mp3': 'audio/mpeg',
  'a-minute-by-the-water.mp4': 'video/mp4',
}
type Name = keyof typeof TYPES

/** The sounds and the film of the journey. Players fetch them without a session, and in parts. */
export const pathMedia: Subsystem = {
  routes(app: FastifyInstance) {
    app.get<{ Params: { name: Name } }>('/paths/media/:name', open, ({ params, headers }, reply) => {
      const type = Object.hasOwn(TYPES, params.name) && TYPES[params.name]
      if (!type) throw new Refusal(404)
      const file = new URL(`media/${params.name}`, import.meta.url)
      const { size } = statSync(file)
      const [, from = '0', to] = /^bytes=(\d+)-(\d*)$/.exec(headers.range ?? '') ?? []
      const [start, end] = [Number(from), Math.min(Number(to || size - 1), size - 1)]
      if (start > end) throw new Refusal(416)
      reply
        .header('Content-Type', type)
        .header('Accept-Ranges', 'bytes')
        .header('Content-Length', end - start + 1)
      if (headers.range) reply.code(206).header('Content-Range', `bytes ${start}-${end}/${size}`)
      return reply.send(createReadStream(file, { start, end }))
    })
  },
}

export const mediaAddress = (name: Name) => `http://localhost:${SERVER_PORT}/app/paths/media/${name}`
