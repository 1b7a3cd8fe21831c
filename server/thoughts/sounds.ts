import type { FastifyInstance, FastifyRequest } from 'fastify'
import { open } from '../account/sessions.ts'
import { row } from '../ground/database.ts'
import { field, pathNumber, text } from '../ground/input.ts'
import { Refusal } from '../ground/refusal.ts'
import { sendPart } from '../ground/sendFile.ts'
import { checkSignature } from '../ground/signedAddress.ts'
import type { Subsystem } from '../subsystem.ts'
import { addFirstSounds } from './firstSounds.ts'
import { keepSound } from './records.ts'

/** In seconds. The app stops at five minutes. */
const LONGEST = 600

/** What members say, beside what they write. A sound goes with its recording. */
export const sounds: Subsystem = {
  tables: `
    CREATE TABLE IF NOT EXISTS thoughtSounds (
      recordingId INTEGER PRIMARY KEY REFERENCES thoughtRecordings ON DELETE CASCADE,
      name TEXT NOT NULL,
      content BLOB NOT NULL
    );
  `,
  firstData: ({ member }) => addFirstSounds(member),
  routes(app: FastifyInstance) {
    app.post('/audio/upload', async (request) => {
      const file = field(request, 'file')
      const name = text(request, 'title', 100)
      if (!(file instanceof File) || !/^\w+\.(m4a|mp4|amr)$/.test(name)) throw new Refusal(400)
      const content = new Uint8Array(await file.arrayBuffer())
      if (!typeOf(content)) throw new Refusal(415)
      const duration = numberIn(request, 'duration')
      if (!(duration >= 0 && duration <= LONGEST)) throw new Refusal(400)
      const recording = { type: text(request, 'type', 20), duration }
      return keepSound(request.member.id, numberIn(request, 'thoughtId'), recording, name, content)
    })
    // Handed out to its owner only, in the list of their thoughts.
    app.get('/audio/sounds/:id/:name', open, (request, reply) => {
      checkSignature(request)
      const sound = row<{ content: Uint8Array }>`
        SELECT content FROM thoughtSounds WHERE recordingId = ${pathNumber(request, 'id')}`
      if (!sound) throw new Refusal(404)
      const content = Buffer.from(sound.content)
      reply.header('Cache-Control', 'no-store')
      return sendPart(request, reply, typeOf(content)!, content.length, (start, end) =>
        content.subarray(start, end + 1),
      )
    })
  },
}

/** As its first bytes tell, whatever its name says. */
function typeOf(content: Uint8Array) {
  const start = Buffer.from(content.subarray(0, 8)).toString('latin1')
  if (start.slice(4) === 'ftyp') return 'audio/mp4'
  if (start.startsWith('#!AMR')) return 'audio/amr'
  return start.startsWith('\x1aE\xdf\xa3') ? 'audio/webm' : undefined
}

/** A form has nothing but texts. */
function numberIn(request: FastifyRequest, name: string) {
  return Number(text(request, name, 30))
}
