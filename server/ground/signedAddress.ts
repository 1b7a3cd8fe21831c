import { createHmac, randomBytes, timingSafeEqual } from 'node:crypto'
import type { FastifyRequest } from 'fastify'
import { addressOf } from './addresses.ts'
import { DAY } from './days.ts'
import { Refusal } from './refusal.ts'

const key = randomBytes(32)

/**
 * Opens one file for players and browsers, which have no session: until the end of tomorrow, so that the answer is
 * the same all day, or for some minutes. With `PUT`, a file can be sent there instead. The path stands under `/app`,
 * as it is to be sent.
 */
export function signedAddress(path: string, method: 'GET' | 'PUT' = 'GET', minutes?: number) {
  const until = minutes ? Date.now() + minutes * 60_000 : (Math.floor(Date.now() / DAY) + 2) * DAY
  const signature = signatureOf(method, `/app${path}`, until).toString('hex')
  return addressOf(`${path}?until=${until}&signature=${signature}`)
}

/** Refuses a request that does not come from such an address. */
export function checkSignature({ method, url, query }: FastifyRequest) {
  const { until, signature } = query as Record<string, unknown>
  const given = Buffer.from(String(signature), 'hex')
  const right = signatureOf(method === 'PUT' ? 'PUT' : 'GET', url.replace(/\?.*/, ''), Number(until))
  if (given.length !== right.length || !timingSafeEqual(given, right)) throw new Refusal(403)
  if (Number(until) < Date.now()) throw new Refusal(403)
}

const signatureOf = (method: 'GET' | 'PUT', path: string, until: number) =>
  createHmac('sha256', key).update(`${method} ${path}?${until}`).digest()
