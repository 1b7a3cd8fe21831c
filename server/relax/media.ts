import { readdirSync } from 'node:fs'
import type { FastifyInstance, FastifyRequest } from 'fastify'
import { open } from '../account/sessions.ts'
import { addressOf } from '../ground/addresses.ts'
import { Refusal } from '../ground/refusal.ts'
import { sendFile } from '../ground/sendFile.ts'
import { checkSignature, signedAddress } from '../ground/signedAddress.ts'
import type { Subsystem } from '../subsystem.ts'
import { captionsFile, textTracks } from './captions.ts'

const media = new URL('media/', import.meta.url)
const folders = {
  narrations: { at: media, ending: '.mp3' },
  films: { at: media, ending: '.mp4' },
  backgrounds: { at: new URL('backgrounds/', media), ending: '.mp4' },
}
type Folder = keyof typeof folders

/** Messages of coaches name films by number. */
const NUMBERED: Record<string, string> = { 1: 'rain-on-the-lake', 2: 'an-evening-by-the-fire' }

/** Narrations and films: members ask for an address that opens one of them for a while, without a session. */
export const relaxMedia: Subsystem = {
  routes(app: FastifyInstance) {
    app.get('/media/meditationURL', (request) => ({ url: signed('narrations', wantedName(request)) }))
    app.get('/media/backgroundVideoURL', (request) => ({ url: signed('backgrounds', wantedName(request)) }))
    app.get<{ Params: { folder: Folder; name: string } }>('/media/:folder/:name', open, (request, reply) => {
      const { folder, name } = request.params
      const file = fileOf(folder, name)
      // Films have fixed addresses in the catalogue.
      if (folder !== 'films') checkSignature(request)
      return sendFile(request, reply, file)
    })
    // What a video host would answer, for its keys and for the films above.
    app.get<{ Params: { id: string } }>('/playback/v1/accounts/:account/videos/:id', open, (request) => {
      if (!request.headers.accept?.includes('pk=')) throw new Refusal(401)
      const film = NUMBERED[request.params.id] ?? request.params.id
      const name = `${film}.mp4`
      fileOf('films', name)
      return {
        sources: [{ container: 'MP4', height: 960, src: filmAddress(name) }],
        text_tracks: textTracks(film),
      }
    })
    app.get<{ Params: { film: string; language: string } }>(
      '/media/captions/:film/:language',
      open,
      ({ params: { film, language } }, reply) => reply.type('text/vtt').send(captionsFile(film, language)),
    )
  },
}

export const filmAddress = (name: string) => addressOf(`/media/films/${name}`)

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
  return signedAddress(`/media/${folder}/${name}`)
}
