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
    const ask = (requesterId: number, days: number, activityCategory: HomeworkCategory, ids: Ids = {}) =>
      run`INSERT INTO homework (memberId, requesterId, activityCategory, activityId, auxiliaryId, requestDate)
        VALUES (${member}, ${requesterId}, ${activityCategory}, ${ids.activity}, ${ids.auxiliary},
          ${Date.now() - days * DAY})`
    ask(coach, 9, 'HABITS')
    ask(coach, 7, 'GOALS')
    ask(coach, 6, 'COLLECTION', { activity: 3 })
    ask(coach, 4, 'JOURNEY', { auxiliary: 503 })
    ask(therapist, 5, 'RELAX')
    ask(therapist, 3, 'THOUGHTS', { activity: activityNamed('COMPLETED_RETHINK')!.id })
    const first = ask(therapist, 12, 'THOUGHTS', { activity: activityNamed('COMPLETED_JOURNAL')!.id })
    run`UPDATE homework SET openedAt = requestDate, finishedAt = requestDate + ${DAY} WHERE id = ${first.id}`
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

interface Ids {
  activity?: number
  auxiliary?: number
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
