import { createReadStream, statSync } from 'node:fs'
import type { FastifyReply, FastifyRequest } from 'fastify'
import { Refusal } from './refusal.ts'

const TYPES = { mp3: 'audio/mpeg', mp4: 'video/mp4' }

/** A sound or a film. The address comes from a list of ours, never from outside. */
export function sendFile(request: FastifyRequest, reply: FastifyReply, file: URL) {
  const type = TYPES[file.pathname.slice(-3) as keyof typeof TYPES]
  return sendPart(request, reply, type, statSync(file).size, (start, end) =>
    createReadStream(file, { start, end }),
  )
}

/** Players fetch what they play in parts. The last byte is read too. */
export function sendPart(
  { headers }: FastifyRequest,
  reply: FastifyReply,
  type: string,
  size: number,
  read: (start: number, end: number) => unknown,
) {
  const [, from = '0', to] = /^bytes=(\d+)-(\d*)$/.exec(headers.range ?? '') ?? []
  const [start, end] = [Number(from), Math.min(Number(to || size - 1), size - 1)]
  if (start > end) throw new Refusal(416)
  reply
    .header('Content-Type', type)
    .header('Accept-Ranges', 'bytes')
    .header('Content-Length', end - start + 1)
  if (headers.range) reply.code(206).header('Content-Range', `bytes ${start}-${end}/${size}`)
  return reply.send(read(start, end))
}
