import { createReadStream, statSync } from 'node:fs'
import type { FastifyReply, FastifyRequest } from 'fastify'
import { Refusal } from './refusal.ts'

const TYPES = { mp3: 'audio/mpeg', mp4: 'video/mp4' }

/** A sound or a film. Players fetch them in parts. The address comes from a list of ours, never from outside. */
export function sendFile({ headers }: FastifyRequest, reply: FastifyReply, file: URL) {
  const { size } = statSync(file)
  const [, from = '0', to] = /^bytes=(\d+)-(\d*)$/.exec(headers.range ?? '') ?? []
  const [start, end] = [Number(from), Math.min(Number(to || size - 1), size - 1)]
  if (start > end) throw new Refusal(416)
  reply
    .header('Content-Type', TYPES[file.pathname.slice(-3) as keyof typeof TYPES])
    .header('Accept-Ranges', 'bytes')
    .header('Content-Length', end - start + 1)
  if (headers.range) reply.code(206).header('Content-Range', `bytes ${start}-${end}/${size}`)
  return reply.send(createReadStream(file, { start, end }))
}
