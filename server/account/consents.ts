/*
 * Keeps each member's latest answer per type of consent and hands the answers to the app as part
 * of its context. Both the sign-up hook and the route write through recordConsent, so they follow
 * the same rule for repeats.
 */
import type { FastifyInstance } from 'fastify'
import { rows, run } from '../ground/database.ts'
import { field, text } from '../ground/input.ts'
import { Refusal } from '../ground/refusal.ts'
import type { Subsystem } from '../subsystem.ts'

interface Consent {
  userId: number
  consentType: string
  consentGiven: number
}

export const consents: Subsystem = {
  tables: `
    CREATE TABLE IF NOT EXISTS consents (
      memberId INTEGER NOT NULL REFERENCES members ON DELETE CASCADE,
      consentType TEXT NOT NULL,
      consentGiven INTEGER NOT NULL,
      recordedAt INTEGER NOT NULL,
      PRIMARY KEY (memberId, consentType)
    );
  `,
  // SQLite keeps the answer as a number, so it is turned back into a boolean here.
  context: ({ id }) => ({
    consentContext: {
      consents: rows<Consent>`
        SELECT memberId AS userId, consentType, consentGiven FROM consents WHERE memberId = ${id}`.map(
        (consent) => ({ ...consent, consentGiven: Boolean(consent.consentGiven) }),
      ),
    },
  }),
  // Nobody can sign up without agreeing to the terms.
  welcome: (memberId) => recordConsent(memberId, 'TermsOfService', true),
  routes(app: FastifyInstance) {
    app.post('/account/consent', async (request) => {
      // The app names the member in the body as well; an answer meant for another account is
      // refused, not recorded under this one.
      if (field(request, 'userId') !== request.member.id) throw new Refusal(403)
      const given = field(request, 'consentGiven')
      if (typeof given !== 'boolean') throw new Refusal(400)
      recordConsent(request.member.id, text(request, 'consentType', 50), given)
    })
  },
}

/**
 * The key is (memberId, consentType), so a later answer replaces the earlier one along with its
 * time, and no history remains.
 */
function recordConsent(memberId: number, type: string, given: boolean) {
  run`REPLACE INTO consents (memberId, consentType, consentGiven, recordedAt)
    VALUES (${memberId}, ${type}, ${given}, ${Date.now()})`
}
