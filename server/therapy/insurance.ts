/*
 * Keeps one health plan for each member and serves the carrier search and card pictures that help
 * to enter it. A submitted form is checked as a whole before the personal details and the plan are
 * saved together. Elsewhere the plan is read through insuranceOf, or through carrierOf where the
 * carrier alone matters, as in the therapist search.
 */
import type { FastifyInstance, FastifyRequest } from 'fastify'
import { saveAbout } from '../account/profile.ts'
import { open } from '../account/sessions.ts'
import { row, run, together } from '../ground/database.ts'
import { field, number, optionalText, pathNumber, text } from '../ground/input.ts'
import { Refusal } from '../ground/refusal.ts'
import type { Subsystem } from '../subsystem.ts'
import { cardPicture } from './cardPicture.ts'
import { carrierById, carriersNamed } from './carriers.ts'

/**
 * Here memberId is the number on the card. In the table that is cardNumber, and the column
 * memberId means the member's account.
 */
interface Insurance {
  insuranceCarrierId: number
  memberId: string
  groupPolicyId?: string
}

/** Shorter searches would find nearly everybody. */
const SHORTEST = 3
/**
 * Letters of either case, digits and hyphens, 1 to 50 of them, such as JH-4820-1177.
 */
const CARD_NUMBER = /^[a-z\d-]{1,50}$/i

/** Which health plan pays for a member. */
export const insurance: Subsystem = {
  tables: `
    CREATE TABLE IF NOT EXISTS healthPlans (
      memberId INTEGER PRIMARY KEY REFERENCES members ON DELETE CASCADE,
      carrierId INTEGER NOT NULL,
      cardNumber TEXT NOT NULL,
      groupNumber TEXT
    );
  `,
  routes(app: FastifyInstance) {
    app.get<{ Querystring: { query?: string; state?: string } }>(
      '/organizations/search-eligibility/carrier',
      async ({ query: { query, state = '' } }) => carriersNamed(searchText(query), state),
    )
    app.put('/account/insurance', async (request) => {
      // Stays ahead of the writes, so that an incomplete form is refused before anything is saved.
      const plan = planIn(request)
      together(() => {
        saveAbout(request)
        // The account is the primary key, so a second plan replaces the first one entirely, and
        // its old group number does not linger. The values follow the order of the columns in the
        // table.
        run`INSERT OR REPLACE INTO healthPlans
          VALUES (${request.member.id}, ${plan.insuranceCarrierId}, ${plan.memberId}, ${plan.groupPolicyId})`
      })
    })
    app.get<{ Params: { marked: string } }>(
      '/pictures/insurance-cards/:id/:marked',
      open,
      (request, reply) => {
        const carrier = carrierById(pathNumber(request, 'id'))
        if (!carrier) throw new Refusal(404)
        // Whatever is not "group" gets the member number marked, so an unknown ending still yields
        // a picture.
        const picture = cardPicture(carrier.name, request.params.marked === 'group' ? 'group' : 'member')
        return reply.header('Content-Type', 'image/svg+xml').send(picture)
      },
    )
  },
}

/**
 * Takes the id of the account and turns the columns back into the names used by the form.
 */
export function insuranceOf(id: number) {
  return row<Insurance>`SELECT carrierId AS insuranceCarrierId, cardNumber AS memberId, groupNumber AS groupPolicyId
    FROM healthPlans WHERE memberId = ${id}`
}

/** 0 when the member has named none. */
export const carrierOf = (memberId: number) => insuranceOf(memberId)?.insuranceCarrierId ?? 0

/**
 * Spaces around the text do not count towards the minimum: " ab " is refused, while " abc "
 * searches for "abc".
 */
function searchText(query = '') {
  if (query.trim().length < SHORTEST) throw new Refusal(400)
  return query.trim()
}

function planIn(request: FastifyRequest) {
  const carrier = carrierById(number(request, 'insuranceCarrierId'))
  const memberId = text(request, 'memberId')
  const groupPolicyId = optionalText(request, 'groupPolicyId')
  // The results are dropped; text is called here for its checks alone, as saveAbout works from the
  // request itself.
  for (const name of ['firstName', 'lastName', 'gender']) text(request, name, 128)
  // With no location the parts are undefined and fail the check below, where destructuring nothing
  // would throw a TypeError.
  const { address, city, state, postalCode } = (field(request, 'location') ?? {}) as Record<string, unknown>
  // For a carrier with hideGroupId, "none" stands in for a missing group number just to pass the
  // pattern; the returned plan does not contain it. For the other carriers a missing one makes the
  // form incomplete. A postal code need only begin with five digits, so 12345-6789 passes.
  const isComplete =
    carrier &&
    [memberId, groupPolicyId ?? (carrier.hideGroupId && 'none')].every((id) => id && CARD_NUMBER.test(id)) &&
    typeof field(request, 'birthDate') === 'number' &&
    /^\d{10}$/.test(text(request, 'phone')) &&
    [address, city, state].every((part) => typeof part === 'string' && part.trim()) &&
    /^\d{5}/.test(String(postalCode))
  if (!isComplete) throw new Refusal(400)
  return { insuranceCarrierId: carrier.id, memberId, groupPolicyId }
}
