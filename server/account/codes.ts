import { randomInt } from 'node:crypto'
import { row, run } from '../ground/database.ts'
import { limit } from '../ground/limit.ts'
import { deliver } from '../ground/outbox.ts'
import { Refusal } from '../ground/refusal.ts'
import type { Subsystem } from '../subsystem.ts'

type Purpose = 'signIn' | 'phone'

const MINUTES = 10
const sendings = limit(10, 60)
const mistakes = limit(5, MINUTES)

/** One-time codes that prove an address or a phone number. */
export const codes: Subsystem = {
  tables: `
    CREATE TABLE IF NOT EXISTS codes (
      memberId INTEGER NOT NULL REFERENCES members ON DELETE CASCADE,
      purpose TEXT NOT NULL,
      code TEXT NOT NULL,
      expiresAt INTEGER NOT NULL,
      PRIMARY KEY (memberId, purpose)
    );
  `,
}

export function sendCode(memberId: number, purpose: Purpose, address: string) {
  const key = `${purpose} ${memberId}`
  if (sendings.isReached(key)) throw new Refusal(403, 'USER_REACHED_MAX_NUMBER_ALLOWED_2FA', 1060)
  sendings.count(key)
  // Apps send codes back as numbers, which lose a leading zero.
  const code = String(randomInt(100_000, 1_000_000))
  run`REPLACE INTO codes (memberId, purpose, code, expiresAt)
    VALUES (${memberId}, ${purpose}, ${code}, ${Date.now() + MINUTES * 60_000})`
  deliver(address, `Your code is ${code}.`, code)
}

/** Whether another code may follow: one was sent not long ago and has not been used. */
export function awaitsCode(memberId: number, purpose: Purpose) {
  const anHourAgo = Date.now() - 60 * 60_000
  return Boolean(row`SELECT 1 FROM codes
    WHERE memberId = ${memberId} AND purpose = ${purpose} AND expiresAt > ${anHourAgo}`)
}

/** Whether it is the code that was sent. A right one counts once. */
export function useCode(memberId: number, purpose: Purpose, typed: unknown) {
  const key = `${purpose} ${memberId}`
  if (mistakes.isReached(key)) throw new Refusal(403, 'ERROR_TOO_MANY_TRIES')
  const sent = row<{ code: string }>`SELECT code FROM codes
    WHERE memberId = ${memberId} AND purpose = ${purpose} AND expiresAt > ${Date.now()}`
  // Without a code on its way there is nothing to guess, and nobody to lock out.
  if (!sent) return false
  if (sent.code !== String(typed)) {
    mistakes.count(key)
    return false
  }
  mistakes.forget(key)
  run`DELETE FROM codes WHERE memberId = ${memberId} AND purpose = ${purpose}`
  return true
}
