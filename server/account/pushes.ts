import { rows } from '../ground/database.ts'

export interface Push {
  title?: string
  message: string
  /** What a tap leads to, such as `{ url: '/app/relax' }`. */
  extras?: Record<string, unknown>
}

const lastPushes = new Map<number, Push>()

/**
 * Sends a push to every phone on which the member is signed in, and answers their tokens. Nothing here reaches
 * a real phone: it is printed. Tests read the last one.
 */
export function sendPush(memberId: number, push: Push) {
  const { message, extras = {} } = push
  const phones = rows<{ token: string }>`
    SELECT token FROM pushPhones
    WHERE memberId = ${memberId} AND signIn IN (SELECT signIn FROM sessions WHERE memberId = ${memberId})`
  if (phones.length && !process.env.VITEST) console.log(`☏ ${message} ${JSON.stringify(extras)}`)
  if (phones.length) lastPushes.set(memberId, push)
  return phones.map(({ token }) => token)
}

export const lastPushTo = (memberId: number) => lastPushes.get(memberId)
