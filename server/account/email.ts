/*
 * Changes the address of an account and confirms it through a link sent by mail. Each mail has its
 * own random ref, stored in emailProofs with the member and the address; the link or the app
 * brings the ref back, and acceptProof then stamps emailVerifiedAt. Changing the address clears
 * that stamp.
 */
import type { FastifyInstance } from 'fastify'
import { randomBytes } from 'node:crypto'
import { addressOf } from '../ground/addresses.ts'
import { run, together } from '../ground/database.ts'
import { bareText, text } from '../ground/input.ts'
import { limit } from '../ground/limit.ts'
import { deliver } from '../ground/outbox.ts'
import { Refusal } from '../ground/refusal.ts'
import type { Subsystem } from '../subsystem.ts'
import { memberByEmail, memberById } from './members.ts'
import { open } from './sessions.ts'

/**
 * Counted per address, not per member, so one mailbox shares the allowance whoever asks.
 */
const mails = limit(10, 60)

/** The e-mail address of an account and the proof that it is the member's. */
export const email: Subsystem = {
  tables: `
    CREATE TABLE IF NOT EXISTS emailProofs (
      ref TEXT PRIMARY KEY,
      memberId INTEGER NOT NULL REFERENCES members ON DELETE CASCADE,
      email TEXT NOT NULL
    );
  `,
  routes(app: FastifyInstance) {
    app.post('/account/email', async (request) => {
      const { id } = request.member
      const address = checkedAddress(bareText(request, 254).trim())
      const owner = memberByEmail(address)
      if (owner && owner.id !== id) throw new Refusal(409)
      together(() => {
        // The email column ignores case, so sending the same address again, even with other
        // capitals, matches no row and keeps its confirmation.
        run`UPDATE members SET email = ${address}, emailVerifiedAt = NULL
          WHERE id = ${id} AND email <> ${address}`
        // Read afresh, because request.member still holds the state from before the update. An
        // unchanged address that is still unconfirmed gets another mail.
        if (!memberById(id)!.emailVerifiedAt) askForProof(id)
      })
    })
    app.get('/account/isEmailValidated', async ({ member }) => ({
      validated: Boolean(member.emailVerifiedAt),
    }))
    app.post('/account/sendValidateEmail', async ({ member }) => askForProof(member.id))
    app.post('/validateEmail', async (request) => acceptProof(text(request, 'ref')))
    // Opened from the mail in a browser, where nobody is signed in.
    app.get<{ Querystring: { ref?: string } }>('/validateEmail', open, async ({ query }, reply) => {
      // A missing ref becomes the text "undefined", which matches no proof and ends in a 404.
      acceptProof(String(query.ref))
      return reply.type('text/plain').send('Thank you, your e-mail address is confirmed.')
    })
  },
}

export function checkedAddress(address: string) {
  if (!/^[^\s@]+@[^\s@]+\.[^\s@]+$/.test(address)) throw new Refusal(400)
  return address
}

export function askForProof(memberId: number) {
  const { email: address } = memberById(memberId)!
  if (mails.isReached(address)) throw new Refusal(403, 'ERROR_TOO_MANY_TRIES')
  mails.count(address)
  const ref = randomBytes(24).toString('base64url')
  run`INSERT INTO emailProofs (ref, memberId, email) VALUES (${ref}, ${memberId}, ${address})`
  deliver(address, `Confirm your address: ${addressOf(`/validateEmail?ref=${ref}`)}`, ref)
}

/** A proof counts only while the account still has the address it was sent to. */
function acceptProof(ref: string) {
  // coalesce keeps the time of the first confirmation. Proofs are not deleted on use, so opening
  // the link twice still matches the row and succeeds.
  const { changes } = run`UPDATE members SET emailVerifiedAt = coalesce(emailVerifiedAt, ${Date.now()})
    WHERE (id, email) IN (SELECT memberId, email FROM emailProofs WHERE ref = ${ref})`
  if (!changes) throw new Refusal(404)
}
