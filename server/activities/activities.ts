import type { FastifyInstance } from 'fastify'
import { together } from '../ground/database.ts'
import { DAY, dayNamer } from '../ground/days.ts'
import { field, optionalText, text } from '../ground/input.ts'
import { Refusal } from '../ground/refusal.ts'
import type { Subsystem } from '../subsystem.ts'
import { addFirstActivities } from './firstActivities.ts'
import { historyOf } from './history.ts'
import { homework } from './homework.ts'
import { activityTables, dailyActivities, keepActivity, type Done } from './records.ts'
import { skillsOf } from './skills.ts'

/** What a request without a start gets. */
const LATEST_DAYS = 31

/** What members have completed, and what follows from it. */
const completed: Subsystem = {
  tables: activityTables,
  firstData: ({ member }) => addFirstActivities(member),
  context: ({ id }) => ({
    activityContext: { dailyActivities: dailyActivities(id) },
    skillContext: skillsOf(id),
  }),
  routes(app: FastifyInstance) {
    app.post('/account/activity/v2', (request) => ({
      id: keepActivity(request.member.id, {
        name: text(request, 'activityName'),
        localId: optionalText(request, 'localId') ?? undefined,
        metadata: metadataIn(field(request, 'metadata')),
      }),
    }))
    app.post('/account/offline', async (request) => {
      const activities = field(request, 'activities')
      if (!Array.isArray(activities)) throw new Refusal(400)
      const done = activities.map(queuedActivity)
      together(() => done.forEach((each) => keepActivity(request.member.id, each)))
    })
    app.get('/activity/history', (request) => {
      const { startTime, endTime } = request.query as Record<string, string>
      const end = Math.min(Number(endTime ?? Date.now()), Date.now())
      const start = Number(startTime ?? end - LATEST_DAYS * DAY)
      if (Number.isNaN(start + end)) throw new Refusal(400)
      return historyOf(
        request.member.id,
        Math.max(start, request.member.createdAt - DAY),
        end,
        dayNamer(request),
      )
    })
    app.get('/skills/context', ({ member }) => skillsOf(member.id))
  },
}

export const activities = [completed, homework]

/** Its name, or the whole entry of the catalogue with what the app has added. */
function queuedActivity(queued: unknown): Done {
  const { activity, timestamp, localId } = (queued ?? {}) as Record<string, unknown>
  const { name, metadata } = (typeof activity === 'string' ? { name: activity } : activity) as Record<
    string,
    unknown
  >
  const recordedAt = Date.parse(String(timestamp))
  if (typeof name !== 'string' || Number.isNaN(recordedAt)) throw new Refusal(400)
  return {
    name: name.toUpperCase(),
    metadata: metadataIn(metadata),
    localId: typeof localId === 'string' ? localId : undefined,
    // The phone's clock may be ahead.
    recordedAt: Math.min(recordedAt, Date.now()),
  }
}

function metadataIn(value: unknown) {
  if (value === undefined || value === null) return undefined
  if (typeof value !== 'object' || JSON.stringify(value).length > 5000) throw new Refusal(400)
  return value as Record<string, unknown>
}
