import type { FastifyInstance } from 'fastify'
import type { PathProgress } from '../../www/js/clientservices/paths/path.ts'
import { memberLanguage } from '../account/memberTexts.ts'
import { row, rows, run } from '../ground/database.ts'
import { field, optionalNumber } from '../ground/input.ts'
import { Refusal } from '../ground/refusal.ts'
import type { Subsystem } from '../subsystem.ts'
import { translated } from '../translations/translate.ts'
import { calmMind } from './calmMind/calmMind.ts'
import { pathMedia } from './media.ts'
import { smartGoal } from './smartGoal.ts'

export const journeys = [calmMind]

/** Journeys, and how far each member has come. */
const progress: Subsystem = {
  tables: `
    CREATE TABLE IF NOT EXISTS pathProgress (
      memberId INTEGER NOT NULL REFERENCES members ON DELETE CASCADE,
      pathId INTEGER NOT NULL,
      pathDayId INTEGER NOT NULL,
      pathDayActivityId INTEGER NOT NULL,
      accountActivityId INTEGER,
      habitDataId INTEGER,
      updatedAt INTEGER NOT NULL,
      PRIMARY KEY (memberId, pathDayActivityId)
    );
    CREATE TABLE IF NOT EXISTS pathFeedback (
      memberId INTEGER NOT NULL REFERENCES members ON DELETE CASCADE,
      pathDayId INTEGER NOT NULL,
      isHelpful INTEGER NOT NULL,
      PRIMARY KEY (memberId, pathDayId)
    );
  `,
  firstData: ({ member }) => addFirstSteps(member),
  context: ({ id }) => ({ pathContext: { paths: openJourneys(id), pathProgress: progressOf(id) } }),
  routes(app: FastifyInstance) {
    app.get('/paths/tarnwickPaths', ({ member }) => openJourneys(member.id))
    app.post('/paths/completeActivity', (request) => {
      const { id: memberId } = request.member
      const day = dayNamedIn(request.body)
      const pathDayActivityId = optionalNumber(request, 'pathDayActivityId')
      if (!day.pathDayActivities.some(({ id }) => id === pathDayActivityId)) throw new Refusal(400)
      const accountActivityId = optionalNumber(request, 'accountActivityId')
      const habitDataId = optionalNumber(request, 'habitDataId')
      if (
        accountActivityId &&
        !row`SELECT 1 FROM activities WHERE id = ${accountActivityId} AND memberId = ${memberId}`
      )
        throw new Refusal(400)
      if (
        habitDataId &&
        !row`SELECT 1 FROM habitEntries WHERE id = ${habitDataId} AND memberId = ${memberId}`
      )
        throw new Refusal(400)
      run`INSERT INTO pathProgress VALUES (${memberId}, ${day.pathId}, ${day.id}, ${pathDayActivityId},
        ${accountActivityId}, ${habitDataId}, ${Date.now()}) ON CONFLICT DO NOTHING`
      return progressOf(memberId).filter((record) => record.pathDayActivityId === pathDayActivityId)
    })
    app.post('/paths/feedback', async (request) => {
      const isHelpful = field(request, 'isHelpful')
      if (typeof isHelpful !== 'boolean') throw new Refusal(400)
      run`INSERT INTO pathFeedback VALUES (${request.member.id}, ${dayNamedIn(request.body).id}, ${isHelpful})
        ON CONFLICT DO UPDATE SET isHelpful = excluded.isHelpful`
    })
  },
}

export const paths = [progress, smartGoal, pathMedia]

/** Those that the member has not finished. */
function openJourneys(memberId: number) {
  const done = new Set(progressOf(memberId).map(({ pathDayActivityId }) => pathDayActivityId))
  const open = journeys.filter(({ pathDays }) =>
    pathDays.some(({ pathDayActivities }) => pathDayActivities.some(({ id }) => !done.has(id))),
  )
  return translated(open, memberLanguage(memberId))
}

/** The day at which a member has arrived, once they have begun a journey. */
export function nextDayOf(memberId: number) {
  const done = progressOf(memberId).map(({ pathDayActivityId }) => pathDayActivityId)
  const days = done.length > 0 ? journeys.flatMap(({ pathDays }) => pathDays) : []
  return days.find(({ pathDayActivities }) => pathDayActivities.some(({ id }) => !done.includes(id)))?.id
}

function dayNamedIn(body: unknown) {
  const { pathId, pathDayId } = (body ?? {}) as Record<string, unknown>
  const day = journeys.find(({ id }) => id === pathId)?.pathDays.find(({ id }) => id === pathDayId)
  if (!day) throw new Refusal(400)
  return day
}

/** The first member has begun each journey: two days of it, and the start of the third. */
function addFirstSteps(memberId: number) {
  for (const { id, pathDays } of journeys) {
    const done = [
      ...pathDays.slice(0, 2).flatMap((day) => day.pathDayActivities),
      pathDays[2]!.pathDayActivities[0]!,
    ]
    done.forEach((activity, index) => {
      const evening = new Date()
      evening.setDate(evening.getDate() - 2 * (done.length - index))
      run`INSERT INTO pathProgress (memberId, pathId, pathDayId, pathDayActivityId, updatedAt)
        VALUES (${memberId}, ${id}, ${activity.pathDayId}, ${activity.id}, ${evening.setHours(20, 10, 0, 0)})`
    })
  }
}

/** In the order in which it was made. */
function progressOf(memberId: number) {
  return rows<PathProgress>`
    SELECT pathId, pathDayId, pathDayActivityId, updatedAt FROM pathProgress
    WHERE memberId = ${memberId} ORDER BY updatedAt, rowid`
}
