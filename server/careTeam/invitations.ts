import type { FastifyInstance } from 'fastify'
import { castId } from '../cast/cast.ts'
import { after } from '../cast/clock.ts'
import { speakUp } from '../community/answers.ts'
import { row, rows, run, together } from '../ground/database.ts'
import { pathNumber, text } from '../ground/input.ts'
import { Refusal } from '../ground/refusal.ts'
import type { Subsystem } from '../subsystem.ts'
import { practitionerFor, connect, isConnected, memberOfPractitioner } from './connections.ts'
import { pendingAgreements } from './signatures.ts'

const NOT_INVITED = 1019

/** How members come to their coaches and therapists: invited by name, or with a code. */
export const invitations: Subsystem = {
  tables: `
    CREATE TABLE IF NOT EXISTS careInvitations (
      memberId INTEGER NOT NULL REFERENCES members ON DELETE CASCADE,
      practitionerMemberId INTEGER NOT NULL REFERENCES members ON DELETE CASCADE,
      PRIMARY KEY (memberId, practitionerMemberId)
    );
  `,
  context: ({ id }) => ({
    connectionContext: { invitedPractitioners: invitedBy(id).map((userId) => practitionerFor(id, userId)) },
  }),
  firstData({ member }) {
    const marcus = castId('Marcus')
    if (marcus) invite(member, marcus)
  },
  routes(app: FastifyInstance) {
    app.post('/account/getPractitionerInvite', (request) =>
      practitionerFor(
        request.member.id,
        newPractitionerWithCode(request.member.id, text(request, 'inviteCode', 20)),
      ),
    )
    app.post('/accounts/practitioners/connect/v1', (request) => {
      const practitioner = newPractitionerWithCode(request.member.id, text(request, 'inviteCode', 20))
      return [join(request.member.id, practitioner)]
    })
    app.post('/accounts/practitioners/:id/connect/v1', (request) => {
      const practitioner = memberOfPractitioner(pathNumber(request, 'id'))
      return join(request.member.id, invitedOrConnected(request.member.id, practitioner))
    })
  },
}

export function invite(memberId: number, practitionerMemberId: number) {
  run`INSERT INTO careInvitations VALUES (${memberId}, ${practitionerMemberId}) ON CONFLICT DO NOTHING`
}

/** Whoever lost the reply may ask again. */
export function invitedOrConnected(memberId: number, practitionerMemberId: number) {
  if (!invitedBy(memberId).includes(practitionerMemberId) && !isConnected(memberId, practitionerMemberId))
    throw new Refusal(404, undefined, NOT_INVITED)
  return practitionerMemberId
}

/** The code of a coach or therapist is their first name. */
export function practitionerWithCode(code: string) {
  const found = row<{ id: number }>`
    SELECT members.id FROM practitioners JOIN members ON members.id = memberId
    WHERE firstName = ${code.trim()} COLLATE NOCASE`
  if (!found) throw new Refusal(404)
  return found.id
}

function newPractitionerWithCode(memberId: number, code: string) {
  const id = practitionerWithCode(code)
  if (id === memberId || isConnected(memberId, id)) throw new Refusal(409)
  return id
}

/** Nobody is connected before they have signed. The practitioner then says hello. */
export function join(memberId: number, practitionerMemberId: number) {
  const practitioner = practitionerFor(memberId, practitionerMemberId)
  if (pendingAgreements(memberId, practitioner.organizationId).length > 0) throw new Refusal(403)
  if (isConnected(memberId, practitionerMemberId)) return practitioner
  together(() => {
    const chat = connect(memberId, practitionerMemberId)
    run`DELETE FROM careInvitations
      WHERE memberId = ${memberId} AND practitionerMemberId = ${practitionerMemberId}`
    run`UPDATE members SET phi = 1 WHERE id = ${memberId}`
    const { firstName } = practitioner
    after(10, () =>
      speakUp(chat, practitionerMemberId, `Welcome! I’m ${firstName}. Write to me here whenever you like.`),
    )
  })
  return practitioner
}

export const invitedBy = (memberId: number) =>
  rows<{ id: number }>`
    SELECT practitionerMemberId AS id FROM careInvitations WHERE memberId = ${memberId} ORDER BY rowid`.map(
    ({ id }) => id,
  )
