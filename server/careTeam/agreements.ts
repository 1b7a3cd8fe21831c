import type { FastifyInstance, FastifyRequest } from 'fastify'
import type {
  PendingOrganizationAgreements,
  UserAgreementEntry,
} from '../../www/js/clientservices/careTeam/agreement.ts'
import { memberLanguage } from '../account/memberTexts.ts'
import { row, run, together } from '../ground/database.ts'
import { pathNumber } from '../ground/input.ts'
import { Refusal } from '../ground/refusal.ts'
import type { Subsystem } from '../subsystem.ts'
import { translated } from '../translations/translate.ts'
import { agreementTexts } from './agreementTexts.ts'
import { practitionerRecord, careTeamOf, memberOfPractitioner } from './connections.ts'
import { invitedOrConnected, join, practitionerWithCode } from './invitations.ts'
import { harbourBooks, stillwaterCare } from './organizations.ts'
import { keepSignature, pendingAgreements, signEverything } from './signatures.ts'

const LONGEST_NAME = 200

/** What members sign before an organisation looks after them. */
export const agreements: Subsystem = {
  tables: `
    CREATE TABLE IF NOT EXISTS agreementSignatures (
      memberId INTEGER NOT NULL REFERENCES members ON DELETE CASCADE,
      agreementId INTEGER NOT NULL,
      signature TEXT NOT NULL,
      signedAt INTEGER NOT NULL,
      PRIMARY KEY (memberId, agreementId)
    );
    CREATE TABLE IF NOT EXISTS openedAgreements (
      memberId INTEGER NOT NULL REFERENCES members ON DELETE CASCADE,
      organizationId INTEGER NOT NULL,
      openedAt INTEGER NOT NULL,
      PRIMARY KEY (memberId, organizationId)
    );
  `,
  // Since Robin signed, Stillwater has begun to meet its clients by video.
  firstData({ member }) {
    signEverything(member, harbourBooks.id)
    signEverything(member, stillwaterCare.id)
    run`DELETE FROM agreementSignatures WHERE memberId = ${member} AND agreementId = 7203`
  },
  routes(app: FastifyInstance) {
    app.get<{ Querystring: { practitionerId?: string } }>('/accounts/agreements', ({ member, query }) => {
      const practitioner = memberOfPractitioner(Number(query.practitionerId))
      return shownTo(member.id, practitionerRecord(practitioner).organizationId)
    })
    app.get('/accounts/agreements/organizations', ({ member }) => organizationsWaitingFor(member.id))
    app.get('/accounts/agreements/organizations/:id', (request) =>
      shownTo(request.member.id, pathNumber(request, 'id')),
    )
    app.post('/accounts/agreements', async (request) => {
      const entries = entriesOf(request)
      together(() => sign(request.member.id, entries))
    })
  },
}

const shownTo = (memberId: number, organizationId: number) =>
  translated(pendingAgreements(memberId, organizationId), memberLanguage(memberId))

function organizationsWaitingFor(memberId: number): PendingOrganizationAgreements[] {
  const organizations = new Map(
    careTeamOf(memberId).map(({ organization }) => [organization.id, organization]),
  )
  return [...organizations.values()]
    .filter(({ id }) => pendingAgreements(memberId, id).length > 0)
    .map(({ id, organizationName }) => {
      const opened = row<{ openedAt: number }>`
        SELECT openedAt FROM openedAgreements WHERE memberId = ${memberId} AND organizationId = ${id}`
      return { id, organizationName, openedAt: opened?.openedAt ?? null }
    })
}

/** Without a signature they are only marked as opened. */
function sign(memberId: number, entries: UserAgreementEntry[]) {
  const [{ signature, practitionerId, organizationId, connect, inviteCode }] = entries as [UserAgreementEntry]
  const practitioner = practitionerId === null ? undefined : memberOfPractitioner(practitionerId)
  const organization = practitioner ? practitionerRecord(practitioner).organizationId : organizationId!
  const known = agreementTexts.filter((agreement) => agreement.organizationId === organization)
  if (!entries.every(({ agreementId }) => known.some(({ id }) => id === agreementId))) throw new Refusal(400)

  if (!signature) {
    run`INSERT INTO openedAgreements VALUES (${memberId}, ${organization}, ${Date.now()}) ON CONFLICT DO NOTHING`
    return
  }
  entries.forEach(({ agreementId }) => keepSignature(memberId, agreementId, signature))
  if (!connect || !practitioner) return
  if (!inviteCode) invitedOrConnected(memberId, practitioner)
  else if (practitionerWithCode(inviteCode) !== practitioner) throw new Refusal(404)
  join(memberId, practitioner)
}

/** All of them are about the same practitioner or organisation, and carry the same name. */
function entriesOf({ body }: FastifyRequest) {
  const entries = body as UserAgreementEntry[]
  const isRight = (entry?: Partial<UserAgreementEntry>) =>
    Number.isSafeInteger(entry?.agreementId) &&
    typeof entry?.signature === 'string' &&
    entry.signature.length <= LONGEST_NAME &&
    (entry.signature === '' || entry.signature.trim() !== '') &&
    (entry.practitionerId === null) === Number.isSafeInteger(entry.organizationId) &&
    JSON.stringify({ ...entry, agreementId: 0 }) === JSON.stringify({ ...entries[0], agreementId: 0 })
  if (!Array.isArray(body) || body.length === 0 || !body.every(isRight)) throw new Refusal(400)
  return entries
}
