import type { FastifyInstance } from 'fastify'
import { open } from '../account/sessions.ts'
import { addressOf } from '../ground/addresses.ts'
import { Refusal } from '../ground/refusal.ts'
import { sendFile } from '../ground/sendFile.ts'
import type { Subsystem } from '../subsystem.ts'

const NAMES = [
  'lesson-the-smoke-alarm.mp3',
  'lesson-a-minute-for-your-shoulders.mp3',
  'lesson-the-lowest-rung.mp3',
  'lesson-the-radio-in-the-kitchen.mp3',
  'lesson-what-stays.mp3',
  'a-minute-by-the-water.mp4',
] as const
type Name = (typeof NAMES)[number]

/** The sounds and the film of the journey. Players fetch them without a session. */
export const pathMedia: Subsystem = {
  routes(app: FastifyInstance) {
    app.get<{ Params: { name: Name } }>('/paths/media/:name', open, (request, reply) => {
      const { name } = request.params
      if (!NAMES.includes(name)) throw new Refusal(404)
      return sendFile(request, reply, new URL(`media/${name}`, import.meta.url))
    })
  },
}

export const mediaAddress = (name: Name) => addressOf(`/paths/media/${name}`)
