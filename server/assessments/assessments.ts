import type { FastifyInstance, FastifyRequest } from 'fastify'
import { row, rows, run } from '../ground/database.ts'
import { field, pathNumber } from '../ground/input.ts'
import { Refusal } from '../ground/refusal.ts'
import type { Subsystem } from '../subsystem.ts'
import { answersIn, isComplete } from './answers.ts'
import { addFirstQuestionnaires } from './firstQuestionnaires.ts'
import { asSent, currentRequests, definition, requestTable, scoresFor, type KeptRequest } from './requests.ts'

const EVENTS = ['IN_PROGRESS', 'FINISHED', 'ABANDONED']

/** Questionnaires, and what members have answered. */
export const assessments: Subsystem = {
  tables: requestTable,
  firstData: addFirstQuestionnaires,
  context: ({ id }) => ({ assessmentContext: { requests: currentRequests(id) } }),
  routes(app: FastifyInstance) {
    app.get('/assessments/:assessmentId', (request) => definitionFor(request))
    app.get('/assessments/requests', ({ member, query }) => {
      const { startDate, endDate } = query as Record<string, string>
      const [start, end] = [Number(startDate), Number(endDate)]
      if (!startDate || !endDate || Number.isNaN(start + end)) throw new Refusal(400)
      return rows<KeptRequest>`SELECT * FROM assessmentRequests
        WHERE memberId = ${member.id} AND finishedAt BETWEEN ${start} AND ${end}
        ORDER BY finishedAt DESC`.map((kept) => asSent(member.id, kept))
    })
    app.post('/assessments/:assessmentId/request/:requestId', async (request) => {
      const { member } = request
      const kept = ownRequest(request)
      const assessment = definitionFor(request)
      const answers = answersIn(field(request, 'assessmentAnswers'), assessment)
      const isDone = field(request, 'status') === 'COMPLETE'
      if (isDone && !isComplete(answers, assessment)) throw new Refusal(400)
      // What is scored is not taken apart again.
      if (kept.finishedAt && !isDone) throw new Refusal(409)

      const finishedAt = isDone ? finishedIn(request) : undefined
      run`UPDATE assessmentRequests
        SET answers = ${JSON.stringify(answers)}, finishedAt = ${finishedAt}, isNew = ${false}
        WHERE id = ${kept.id}`
      return isDone ? scoresFor(member.id, assessment, answers) : undefined
    })
    app.post('/assessments/:assessmentId/requests/:requestId/events', async (request) => {
      ownRequest(request)
      if (!EVENTS.includes(String(field(request, 'status')))) throw new Refusal(400)
    })
  },
}

function definitionFor(request: FastifyRequest) {
  return definition(request.member.id, pathNumber(request, 'assessmentId'))
}

function ownRequest(request: FastifyRequest) {
  const found = row<KeptRequest>`SELECT * FROM assessmentRequests
    WHERE id = ${pathNumber(request, 'requestId')} AND memberId = ${request.member.id}
      AND assessmentId = ${pathNumber(request, 'assessmentId')}`
  if (!found) throw new Refusal(404)
  return found
}

/** As the phone says, unless its clock is ahead. */
function finishedIn(request: FastifyRequest) {
  const time = field(request, 'finishedAt')
  return Number.isSafeInteger(time) ? Math.min(time as number, Date.now()) : Date.now()
}
