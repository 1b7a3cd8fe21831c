import type { FastifyInstance, FastifyRequest } from 'fastify'
import { NUX_GOALS } from '../../www/js/clientservices/goals/nuxGoals.ts'
import { memberText } from '../account/memberTexts.ts'
import { field, optionalNumber, optionalText, pathNumber, text } from '../ground/input.ts'
import { Refusal } from '../ground/refusal.ts'
import type { Subsystem } from '../subsystem.ts'
import { addFirstGoals } from './firstGoals.ts'
import {
  achieveStep,
  activateGoal,
  addGoals,
  archiveGoal,
  archiveStep,
  changeGoal,
  changeStep,
  goalContextOf,
  goalTables,
  keepGoal,
  keepStep,
  type Plan,
} from './goalRecords.ts'

const LONGEST_TITLE = 512

/** Goals and the steps towards them. */
export const goals: Subsystem = {
  tables: goalTables,
  firstData: ({ member }) => addFirstGoals(member),
  context: ({ id }) => ({ goalContext: goalContextOf(id) }),
  routes(app: FastifyInstance) {
    app.get('/goals/account', ({ member }) => goalContextOf(member.id))
    app.post('/account/setGoals', (request) => {
      const words = field(request, 'goals')
      if (!Array.isArray(words) || words.length > 3 || !words.every((word) => Object.hasOwn(NUX_GOALS, word)))
        throw new Refusal(400)
      return addGoals(
        request.member.id,
        words.map((word: keyof typeof NUX_GOALS) => ({
          title: memberText(request.member.id, NUX_GOALS[word]),
          // Sent again after a lost reply, they are the same goals.
          localId: `onboarding-${word}`,
        })),
      )
    })
    app.post('/goals/account/addGoal', (request) =>
      keepGoal(request.member.id, { ...nameIn(request), ...originIn(request) }),
    )
    app.post('/goals/account/updateGoal', async (request) => {
      const { title, color } = nameIn(request)
      changeGoal(request.member.id, number(request, 'goalId'), title, color)
    })
    app.post('/goals/account/archiveGoal', async ({ member, body }) => archiveGoal(member.id, idIn(body)))
    app.put('/goals/account/:id/active', async (request) =>
      activateGoal(request.member.id, pathNumber(request, 'id')),
    )
    app.post('/goals/account/addSubGoal', (request) =>
      keepStep(request.member.id, { ...planIn(request), ...originIn(request) }),
    )
    app.post('/goals/account/updateSubGoal', async (request) =>
      changeStep(request.member.id, number(request, 'subGoalId'), planIn(request)),
    )
    app.post('/goals/account/archiveSubGoal', async ({ member, body }) => archiveStep(member.id, idIn(body)))
    app.post('/goals/account/achieveSubGoalWithDifficulty', async (request) => {
      const difficulty = number(request, 'actualDifficulty', 1, 10)
      achieveStep(
        request.member.id,
        number(request, 'subGoalId'),
        difficulty,
        timeIn(request, 'achievedRecordedAt'),
      )
    })
  },
}

function nameIn(request: FastifyRequest) {
  return { title: text(request, 'title', LONGEST_TITLE), color: text(request, 'color', 20) }
}

/** When and under which id the phone has made it. */
function originIn(request: FastifyRequest) {
  return {
    createdAt: timeIn(request, 'createdAt'),
    localId: optionalText(request, 'localId', 50) ?? undefined,
  }
}

function planIn(request: FastifyRequest): Plan {
  const day = text(request, 'day')
  if (!/^\d{4}-\d\d-\d\d$/.test(day)) throw new Refusal(400)
  return {
    goalId: number(request, 'goalId'),
    title: text(request, 'title', LONGEST_TITLE),
    day,
    difficulty: number(request, 'difficulty', -1, 10),
  }
}

/** Now, when the phone does not say it or its clock is ahead. */
function timeIn(request: FastifyRequest, name: string) {
  return Math.min(optionalNumber(request, name) ?? Infinity, Date.now())
}

function number(request: FastifyRequest, name: string, least = 1, most = Infinity) {
  const value = optionalNumber(request, name)
  if (value === undefined || value < least || value > most) throw new Refusal(400)
  return value
}

function idIn(body: unknown) {
  if (!Number.isSafeInteger(body)) throw new Refusal(400)
  return body as number
}
