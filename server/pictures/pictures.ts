import { readFileSync } from 'node:fs'
import type { FastifyInstance } from 'fastify'
import { SERVER_PORT } from '../../scripts/ports.mjs'
import { open } from '../account/sessions.ts'
import { pathNumber } from '../ground/input.ts'
import { Refusal } from '../ground/refusal.ts'
import type { Subsystem } from '../subsystem.ts'

const SCENES = ['dawn', 'dusk', 'forest', 'night', 'noon', 'rain', 'room', 'sea'] as const
type Scene = (typeof SCENES)[number]

/** What part of a scene a picture shows, and how far its colours are turned: so that no two look alike. */
const VIEWS = [
  { box: '0 0 800 800', turn: 0 },
  { box: '40 190 560 560', turn: -14 },
  { box: '300 120 480 480', turn: 12 },
  { box: '120 40 620 620', turn: 24 },
]

/** The app's scenes as pictures of journeys, collections and cards. Images are fetched without a session. */
export const pictures: Subsystem = {
  routes(app: FastifyInstance) {
    app.get<{ Params: { scene: string } }>('/pictures/:scene/:view', open, (request, reply) => {
      const { scene } = request.params
      const view = VIEWS[pathNumber(request, 'view')]
      if (!view || !SCENES.includes(scene as Scene)) throw new Refusal(404)
      const drawing = readFileSync(new URL(`../../www/img/scenes/${scene}.svg`, import.meta.url), 'utf8')
      reply.header('Content-Type', 'image/svg+xml').header('Cache-Control', 'max-age=86400')
      return drawing.replace(
        'viewBox="0 0 800 800"',
        `viewBox="${view.box}" style="filter:hue-rotate(${view.turn}deg)"`,
      )
    })
  },
}

/** The address of a picture. There are four views of each scene, from 0 to 3. */
export function picture(scene: Scene, view = 0) {
  return `http://localhost:${SERVER_PORT}/app/pictures/${scene}/${view}`
}
