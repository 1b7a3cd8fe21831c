import { createHmac, randomBytes, timingSafeEqual } from 'node:crypto'
import { readdirSync } from 'node:fs'
import type { FastifyInstance, FastifyRequest } from 'fastify'
import { SERVER_PORT } from '../../scripts/ports.mjs'
import { open } from '../account/sessions.ts'
import { Refusal } from '../ground/refusal.ts'
import { sendFile } from '../ground/sendFile.ts'
import type { Subsystem } from '../subsystem.ts'

const media = new URL('media/', import.meta.url)
const folders = {
  narrations: { at: media, ending: '.mp3' },
  films: { at: media, ending: '.mp4' },
  backgrounds: { at: new URL('backgrounds/', media), ending: '.mp4' },
}
type Folder = keyof typeof folders

/** How long a signed address opens its file. */
const VALID_FOR = 60 * 60 * 1000
const key = randomBytes(32)

/** Narrations and films: members ask for an address that opens one of them for a while, without a session. */
export const relaxMedia: Subsystem = {
  routes(app: FastifyInstance) {
    app.get('/media/meditationURL', (request) => ({ url: signed('narrations', wantedName(request)) }))
    app.get('/media/backgroundVideoURL', (request) => ({ url: signed('backgrounds', wantedName(request)) }))
    app.get<{ Params: { folder: Folder; name: string } }>('/media/:folder/:name', open, (request, reply) => {
      const { folder, name } = request.params
      const file = fileOf(folder, name)
      const { until = '', signature = '' } = request.query as Record<string, string>
      // Films have fixed addresses in the catalogue.
      if (folder !== 'films' && !isSignature(signature, `${folder}/${name}?${until}`)) throw new Refusal(403)
      if (Number(until) < Date.now() && folder !== 'films') throw new Refusal(403)
      return sendFile(request, reply, file)
    })
    // What a video host would answer, for its keys and for the films above.
    app.get<{ Params: { id: string } }>('/playback/v1/accounts/:account/videos/:id', open, (request) => {
      if (!request.headers.accept?.includes('pk=')) throw new Refusal(401)
      const name = `${request.params.id}.mp4`
      fileOf('films', name)
      return { sources: [{ container: 'MP4', height: 960, src: filmAddress(name) }] }
    })
  },
}

export const filmAddress = (name: string) => `http://localhost:${SERVER_PORT}/app/media/films/${name}`

/** Only a file that is there, whatever the address says. */
function fileOf(folder: Folder, name: string) {
  const { at, ending } = (Object.hasOwn(folders, folder) && folders[folder]) || {}
  if (!at || !name.endsWith(ending!) || !readdirSync(at).includes(name)) throw new Refusal(404)
  return new URL(name, at)
}

function wantedName({ query }: FastifyRequest) {
  const { filename } = query as Record<string, unknown>
  if (typeof filename !== 'string') throw new Refusal(400)
  return filename
}

function signed(folder: Folder, name: string) {
  fileOf(folder, name)
  const until = Date.now() + VALID_FOR
  const signature = signatureOf(`${folder}/${name}?${until}`).toString('hex')
  return `http://localhost:${SERVER_PORT}/app/media/${folder}/${name}?until=${until}&signature=${signature}`
}

const signatureOf = (text: string) => createHmac('sha256', key).update(text).digest()

function isSignature(signature: string, text: string) {
  const given = Buffer.from(signature, 'hex')
  const right = signatureOf(text)
  return given.length === right.length && timingSafeEqual(given, right)
}
