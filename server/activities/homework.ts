import type { FastifyInstance } from 'fastify'
import type {
  HomeworkCategory,
  HomeworkRequest,
} from '../../www/js/clientservices/activities/homeworkRequest.ts'
import { row, rows, run, together } from '../ground/database.ts'
import { DAY } from '../ground/days.ts'
import { pathNumber, text } from '../ground/input.ts'
import { Refusal } from '../ground/refusal.ts'
import type { Subsystem } from '../subsystem.ts'
import { activityNamed } from './catalogue.ts'
import { keepActivity } from './records.ts'

/** A habit of the catalogue. */
const OUTDOORS = 8

/** What the care team has asked members to do. */
export const homework: Subsystem = {
  tables: `
    CREATE TABLE IF NOT EXISTS homework (
      id INTEGER PRIMARY KEY AUTOINCREMENT,
      memberId INTEGER NOT NULL REFERENCES members ON DELETE CASCADE,
      requesterId INTEGER NOT NULL,
      activityCategory TEXT NOT NULL,
      activityId INTEGER,
      auxiliaryId INTEGER,
      requestDate INTEGER NOT NULL,
      reminderDate INTEGER,
      openedAt INTEGER,
      finishedAt INTEGER
    );
  `,
  context: ({ id }) => ({ connectionContext: { homeworkRequests: homeworkOf(id) } }),
  firstData({ member, coach, therapist }) {
    const ask = (requesterId: number, daysAgo: number, request: NewHomework) =>
      addHomework(member, { requesterId, daysAgo, ...request })
    const idOf = (name: string) => activityNamed(name)!.id
    ask(coach, 9, { activityCategory: 'HABITS' })
    ask(coach, 8, { activityCategory: 'HABITS', auxiliaryId: OUTDOORS })
    ask(coach, 7, { activityCategory: 'GOALS' })
    ask(coach, 6, { activityCategory: 'COLLECTION', activityId: 3 })
    ask(therapist, 5, { activityCategory: 'RELAX' })
    ask(coach, 4, { activityCategory: 'JOURNEY', auxiliaryId: 503 })
    ask(therapist, 3, { activityCategory: 'THOUGHTS', activityId: idOf('COMPLETED_RETHINK') })
    ask(therapist, 2, { activityCategory: 'RELAX', activityId: idOf('COMPLETED_CALM_BREATHE') })
    const first = ask(therapist, 12, { activityCategory: 'THOUGHTS', activityId: idOf('COMPLETED_JOURNAL') })
    run`UPDATE homework SET openedAt = requestDate, finishedAt = requestDate + ${DAY} WHERE id = ${first}`
  },
  routes(app: FastifyInstance) {
    app.get('/account/homework', ({ member }) => homeworkOf(member.id))
    app.get('/account/homework/:id', (request) => ownHomework(request.member.id, pathNumber(request, 'id')))
    app.post('/account/openHomework', async ({ member, body }) => {
      const { id } = ownHomework(member.id, Number(body))
      run`UPDATE homework SET openedAt = coalesce(openedAt, ${Date.now()}) WHERE id = ${id}`
    })
    const completions = {
      'complete-collection': 'COMPLETED_COLLECTION',
      'complete-module': 'COMPLETED_MODULE',
    }
    for (const [call, name] of Object.entries(completions)) {
      app.put(`/account/${call}/:id`, async (request) => {
        const { id, finishedAt } = ownHomework(request.member.id, pathNumber(request, 'id'))
        const title = text(request, 'name')
        if (finishedAt) return
        together(() => {
          run`UPDATE homework SET finishedAt = ${Date.now()} WHERE id = ${id}`
          keepActivity(request.member.id, { name, metadata: { title } })
        })
      })
    }
  },
}

export interface NewHomework extends Pick<HomeworkRequest, 'activityId' | 'requesterId'> {
  activityCategory: HomeworkCategory
  auxiliaryId?: number
  daysAgo?: number
}

/** Answers its id. */
export function addHomework(memberId: number, request: NewHomework) {
  const { requesterId = 1, daysAgo = 0, activityCategory, activityId, auxiliaryId } = request
  return run`INSERT INTO homework (memberId, requesterId, activityCategory, activityId, auxiliaryId, requestDate)
    VALUES (${memberId}, ${requesterId}, ${activityCategory}, ${activityId}, ${auxiliaryId},
      ${Date.now() - daysAgo * DAY})`.id
}

function homeworkOf(memberId: number) {
  return rows<HomeworkRequest>`
    SELECT id, requesterId, activityCategory, activityId, auxiliaryId, requestDate, reminderDate, openedAt, finishedAt
    FROM homework WHERE memberId = ${memberId} ORDER BY requestDate DESC`
}

function ownHomework(memberId: number, id: number) {
  const found = row<HomeworkRequest>`SELECT * FROM homework WHERE id = ${id} AND memberId = ${memberId}`
  if (!found) throw new Refusal(404)
  return found
}

/** One activity finishes every request that asks for it, or for anything of its kind. */
export function finishHomeworkBy(memberId: number, name: string, time: number) {
  const { id, type = '' } = activityNamed(name) ?? {}
  run`UPDATE homework SET finishedAt = ${time} WHERE memberId = ${memberId} AND finishedAt IS NULL
    AND activityCategory NOT IN ('COLLECTION', 'JOURNEY') AND activityId = ${id}`
  finishHomeworkOf(memberId, type.toUpperCase(), time)
}

/** For what asks for no certain activity, such as the rating of any habit. */
export function finishHomeworkOf(memberId: number, category: string, time: number) {
  run`UPDATE homework SET finishedAt = ${time} WHERE memberId = ${memberId} AND finishedAt IS NULL
    AND activityCategory = ${category} AND activityId IS NULL AND auxiliaryId IS NULL`
}
