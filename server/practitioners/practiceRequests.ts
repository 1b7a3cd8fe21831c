import type { FastifyInstance, FastifyRequest } from 'fastify'
import { asSent, definition, sendQuestionnaire, type KeptRequest } from '../assessments/requests.ts'
import { practitionerRecord, memberOfPractitioner } from '../careTeam/connections.ts'
import { pdfOf } from '../careTeam/pdf.ts'
import { row, rows, run } from '../ground/database.ts'
import { number, pathNumber } from '../ground/input.ts'
import { Refusal } from '../ground/refusal.ts'
import { clientOf } from './clients.ts'

/** Questionnaires that practitioners may ask for, by their ids. The last costs something. */
const OFFERED = [1, 2, 6]
const PRICED = 6

/** What practitioners ask their clients, and what they find out. */
export function askClients(app: FastifyInstance) {
  app.get('/assessments', ({ member }) =>
    OFFERED.map((id) => {
      const { name, shortName } = definition(member.id, id)
      return {
        id,
        name,
        shortName,
        feeCode: id === PRICED ? 'A-6' : null,
        price: id === PRICED ? '$12' : null,
      }
    }),
  )
  app.get('/practitioner/assessmentrequests', (request) => {
    const { accountId } = request.query as { accountId?: string }
    const { clientId } = clientOf(request.member.id, Number(accountId))
    return rows<KeptRequest>`SELECT * FROM assessmentRequests WHERE memberId = ${clientId} ORDER BY id`.map(
      (kept) => asSent(clientId, kept),
    )
  })
  app.post('/assessments/:assessmentId/request', async (request) => {
    const assessmentId = pathNumber(request, 'assessmentId')
    const { clientId } = clientOf(request.member.id, number(request, 'accountId'))
    const isWaiting = row`SELECT 1 FROM assessmentRequests
      WHERE memberId = ${clientId} AND assessmentId = ${assessmentId} AND finishedAt IS NULL`
    const { force } = request.query as { force?: string }
    if (isWaiting && force !== 'true') throw new Refusal(409, 'ASSESSMENT_ALREADY_REQUESTED')
    sendQuestionnaire(clientId, assessmentId, { requesterId: request.member.id })
  })
  app.put('/assessments/:assessmentId/request/:requestId', async (request) => {
    run`UPDATE assessmentRequests SET assessmentId = ${pathNumber(request, 'assessmentId')}
      WHERE id = ${asked(request).id} AND finishedAt IS NULL`
  })
  app.delete('/assessments/:assessmentId/request/:requestId', async (request) => {
    run`DELETE FROM assessmentRequests WHERE id = ${asked(request).id} AND finishedAt IS NULL`
  })
  app.get('/assessments/:assessmentId/request/:requestId', (request) => {
    const kept = asked(request)
    return asSent(kept.memberId, kept)
  })
  app.get('/assessments/:assessmentId/request/:requestId/report.pdf', (request, reply) => {
    const kept = asked(request)
    const { scores = [] } = asSent(kept.memberId, kept).userAssessment!
    const lines = scores.map(({ name, score, maxScore }) => `${name}: ${score} of ${maxScore}`)
    return reply
      .type('application/pdf')
      .send(pdfOf(definition(request.member.id, kept.assessmentId).name, lines))
  })
}

/** Only of people whom the practitioner looks after. */
function asked(request: FastifyRequest) {
  const found = row<KeptRequest & { memberId: number }>`
    SELECT * FROM assessmentRequests WHERE id = ${pathNumber(request, 'requestId')}`
  if (!found) throw new Refusal(404)
  clientOf(request.member.id, found.memberId)
  return found
}

/** Practitioners' own accounts, and their colleagues. */
export function manageAccounts(app: FastifyInstance) {
  const colleagues = () =>
    rows<{ id: number }>`SELECT memberId AS id FROM practitioners ORDER BY id`.map(({ id }) =>
      practitionerRecord(id),
    )
  app.post('/practitioner/setBaaSigned', async () => {})
  app.post('/practitioner/account', async () => {})
  app.get('/practitioner/presignURL', ({ member }) => ({ url: `https://files.example.com/${member.id}` }))
  app.post('/practitioner/setPhotoURL', async (request) => {
    run`UPDATE practitioners SET photoUrl = ${String((request.body as { url?: unknown }).url)}
      WHERE memberId = ${request.member.id}`
  })
  app.get('/practitioner/practitioners', () => ({
    currentPage: 1,
    totalItems: colleagues().length,
    list: colleagues(),
  }))
  app.get('/practitioner/practitioners/search', ({ query }) => {
    const words = String((query as { query?: string }).query).toLowerCase()
    return colleagues().filter(({ fullName }) => fullName!.toLowerCase().includes(words))
  })
  app.get('/practitioner/log', () => ({ currentPage: 1, totalItems: 0, list: [] }))
  app.get('/practitioner/:id', (request) =>
    practitionerRecord(memberOfPractitioner(pathNumber(request, 'id'))),
  )
  // Only an administrator may let colleagues go.
  app.delete('/practitioner/:id', async () => {
    throw new Refusal(403)
  })
}
