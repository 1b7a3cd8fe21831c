import { readFileSync } from 'node:fs'
import type { FastifyInstance, FastifyReply } from 'fastify'
import { textIn } from '../account/memberTexts.ts'
import { open } from '../account/sessions.ts'
import { addressOf } from '../ground/addresses.ts'
import { pathNumber } from '../ground/input.ts'
import { Refusal } from '../ground/refusal.ts'
import type { Subsystem } from '../subsystem.ts'
import { languageNamed } from '../translations/translate.ts'

const SCENES = ['breath', 'dawn', 'dusk', 'forest', 'night', 'noon', 'rain', 'room', 'sea'] as const
type Scene = (typeof SCENES)[number]

/** The scene for each quote. */
const QUOTED: Scene[] = ['noon', 'room', 'night', 'dusk', 'rain', 'sea', 'dawn']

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
    app.get<{ Params: { language: string } }>(
      '/pictures/quotes/:language/:number',
      open,
      (request, reply) => {
        const number = pathNumber(request, 'number')
        const words = textIn(languageNamed(request.params.language), `QUOTE_${number}`)
        if (!words) throw new Refusal(404)
        return send(reply, withWords(drawingOf(QUOTED[number - 1] ?? 'dawn'), words))
      },
    )
    app.get<{ Params: { scene: string } }>('/pictures/:scene/:view', open, (request, reply) => {
      const { scene } = request.params
      const view = VIEWS[pathNumber(request, 'view')]
      if (!view || !SCENES.includes(scene as Scene)) throw new Refusal(404)
      const turned = `viewBox="${view.box}" style="filter:hue-rotate(${view.turn}deg)"`
      return send(reply, drawingOf(scene as Scene).replace('viewBox="0 0 800 800"', turned))
    })
  },
}

function drawingOf(scene: Scene) {
  return readFileSync(new URL(`../../www/img/scenes/${scene}.svg`, import.meta.url), 'utf8')
}

function send(reply: FastifyReply, drawing: string) {
  return reply.header('Content-Type', 'image/svg+xml').header('Cache-Control', 'max-age=86400').send(drawing)
}

/** In large letters over the middle, a few words a line. The scene steps back behind them. */
function withWords(drawing: string, words: string) {
  // Lines of about the same length.
  const width = Math.ceil(words.length / Math.ceil(words.length / 21)) + 3
  const lines = words.match(new RegExp(`.{1,${width}}(?= |$)`, 'g')) ?? []
  const top = 400 - (lines.length - 1) * 35
  const spans = lines.map((line, index) => `<tspan x="400" y="${top + index * 70}">${line.trim()}</tspan>`)
  const look = 'font-family="Georgia,serif" font-size="54" fill="#fff" text-anchor="middle"'
  const shade = '<rect width="800" height="800" fill="#08202a" opacity=".46"/>'
  const soft =
    '<filter id="soft" x="0" y="0" width="1" height="1"><feGaussianBlur stdDeviation="7"/></filter>'
  return drawing
    .replace(/(<svg[^>]*>)/, `$1${soft}<g filter="url(#soft)">`)
    .replace('</svg>', `</g>${shade}<text ${look}>${spans.join('')}</text></svg>`)
}

/** The address of a picture. There are four views of each scene, from 0 to 3. */
export function picture(scene: Scene, view = 0) {
  return addressOf(`/pictures/${scene}/${view}`)
}

/** One with the words of a quote. */
export function quotePicture(number: number, language: string) {
  return addressOf(`/pictures/quotes/${language}/${number}`)
}
