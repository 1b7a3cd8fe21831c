/*
 * Serves the pages and the recordings of collections, both without a session.
 */
import type { FastifyInstance } from 'fastify'
import { open } from '../account/sessions.ts'
import { Refusal } from '../ground/refusal.ts'
import { sendFile } from '../ground/sendFile.ts'
import type { Subsystem } from '../subsystem.ts'
import { servePages } from './pages.ts'
import { isRecording } from './recordings.ts'

/** What collections play and open. Players and browsers fetch it without a session. */
export const collectionMedia: Subsystem = {
  routes(app: FastifyInstance) {
    servePages(app)
    app.get<{ Params: { name: string } }>('/collections/media/:name.mp3', open, (request, reply) => {
      const { name } = request.params
      // The name becomes part of a file path below, so only names that the list of recordings
      // knows get that far; others end in 404.
      if (!isRecording(name)) throw new Refusal(404)
      return sendFile(request, reply, new URL(`media/${name}.mp3`, import.meta.url))
    })
  },
}
