import { createHmac, randomBytes, timingSafeEqual } from 'node:crypto'
import type { FastifyRequest } from 'fastify'
import { addressOf } from './addresses.ts'
import { DAY } from './days.ts'
import { Refusal } from './refusal.ts'

const key = randomBytes(32)

/**
 * Opens one file until the end of tomorrow, for players, which have no session. The path stands under `/app`,
 * as it is to be sent. All day the answer is the same.
 */
export function signedAddress(path: string) {
  const until = (Math.floor(Date.now() / DAY) + 2) * DAY
  const signature = signatureOf(`/app${path}`, until).toString('hex')
  return addressOf(`${path}?until=${until}&signature=${signature}`)
}

/** Refuses a request that does not come from such an address. */
export function checkSignature({ url, query }: FastifyRequest) {
  const { until, signature } = query as Record<string, unknown>
  const given = Buffer.from(String(signature), 'hex')
  const right = signatureOf(url.replace(/\?.*/, ''), Number(until))
  if (given.length !== right.length || !timingSafeEqual(given, right)) throw new Refusal(403)
  if (Number(until) < Date.now()) throw new Refusal(403)
}

const signatureOf = (path: string, until: number) =>
  createHmac('sha256', key).update(`${path}?${until}`).digest()
