import { randomUUID } from 'node:crypto'
import type { FastifyInstance } from 'fastify'
import { open } from '../account/sessions.ts'
import { row, run } from '../ground/database.ts'
import { Refusal } from '../ground/refusal.ts'
import { checkSignature, signedAddress } from '../ground/signedAddress.ts'
import type { Subsystem } from '../subsystem.ts'

const LARGEST_PICTURE = 5_000_000

/** The pictures of hope boards: members send and see them by signed addresses, without a session. */
export const uploads: Subsystem = {
  tables: `
    CREATE TABLE IF NOT EXISTS uploads (
      path TEXT PRIMARY KEY,
      memberId INTEGER NOT NULL REFERENCES members ON DELETE CASCADE,
      content BLOB
    );
  `,
  routes(app: FastifyInstance) {
    app.addContentTypeParser(
      'image/jpeg',
      { parseAs: 'buffer', bodyLimit: LARGEST_PICTURE },
      (_request, body, done) => done(null, body),
    )
    app.get<{ Querystring: { type?: string } }>('/groups/binaryPostURL', ({ member, query }) => {
      if (query.type !== 'jpeg') throw new Refusal(400)
      return { url: signedAddress(`/${placeFor(member.id)}`, 'PUT') }
    })
    app.put<{ Params: { name: string } }>('/uploads/:name', open, async (request) => {
      checkSignature(request)
      const { body, headers, params } = request
      const isJpeg = Buffer.isBuffer(body) && body.subarray(0, 3).equals(Buffer.from([0xff, 0xd8, 0xff]))
      if (!isJpeg || headers['x-amz-server-side-encryption'] !== 'AES256') throw new Refusal(400)
      run`UPDATE uploads SET content = ${body} WHERE path = ${`uploads/${params.name}`}`
    })
    app.get<{ Params: { name: string } }>('/uploads/:name', open, (request, reply) => {
      checkSignature(request)
      const found = row<{ content?: Uint8Array }>`
        SELECT content FROM uploads WHERE path = ${`uploads/${request.params.name}`}`
      if (!found?.content) throw new Refusal(404)
      return reply
        .header('Content-Type', 'image/jpeg')
        .header('Cache-Control', 'private, max-age=86400')
        .send(Buffer.from(found.content))
    })
  },
}

function placeFor(memberId: number) {
  const path = `uploads/${randomUUID()}.jpg`
  run`INSERT INTO uploads (path, memberId) VALUES (${path}, ${memberId})`
  return path
}

/** Puts a picture there, for first data. Answers its path, as posts name it. */
export function keepPicture(memberId: number, content: Uint8Array) {
  const path = placeFor(memberId)
  run`UPDATE uploads SET content = ${content} WHERE path = ${path}`
  return `app/${path}`
}

/** Where the picture of a post can be seen. Nothing when its author has never sent it. */
export function pictureAddress(memberId: number, path: string) {
  const [, place] = /^app\/(uploads\/.+)$/.exec(path) ?? []
  const isThere = row`SELECT 1 FROM uploads WHERE path = ${place} AND memberId = ${memberId} AND content IS NOT NULL`
  return isThere && signedAddress(`/${place}`)
}
