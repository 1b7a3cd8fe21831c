import type { FastifyInstance } from 'fastify'
import type {
  SleepRoutine,
  SleepRoutineContext,
} from '../../www/js/clientservices/sleepRoutine/sleepRoutine.ts'
import { memberLanguage } from '../account/memberTexts.ts'
import { together } from '../ground/database.ts'
import { pathNumber } from '../ground/input.ts'
import { Refusal } from '../ground/refusal.ts'
import type { Subsystem } from '../subsystem.ts'
import {
  changeRoutine,
  keepRoutine,
  removeRoutine,
  routinesOf,
  routineTables,
  switchRoutine,
  type RoutineContent,
} from './routineRecords.ts'
import { sectionsWith, USUAL_STEPS } from './steps.ts'

const LONGEST_TITLE = 40

/** Sleep routines. */
export const sleepRoutines: Subsystem = {
  tables: routineTables,
  context: ({ id }) => ({ sleepRoutineContext: routineContextOf(id) }),
  routes(app: FastifyInstance) {
    app.get('/account/sleepRoutines', ({ member }) => routineContextOf(member.id))
    app.post('/account/sleepRoutines/routines', ({ member, body }) =>
      keepRoutine(member.id, contentIn(body), localIdIn(body)),
    )
    app.put('/account/sleepRoutines/routines/offline', async ({ member, body }) => {
      if (!Array.isArray(body)) throw new Refusal(400)
      const switched = body.map((routine: Partial<SleepRoutine>) => {
        if (!Number.isSafeInteger(routine?.id)) throw new Refusal(400)
        return { id: routine.id!, notificationId: notificationIdIn(routine) }
      })
      together(() =>
        switched.forEach(({ id, notificationId }) => switchRoutine(member.id, id, notificationId)),
      )
    })
    app.put('/account/sleepRoutines/routines/:id', (request) =>
      changeRoutine(request.member.id, pathNumber(request, 'id'), contentIn(request.body)),
    )
    app.delete('/account/sleepRoutines/routines/:id', async (request) =>
      removeRoutine(request.member.id, pathNumber(request, 'id')),
    )
  },
}

function routineContextOf(memberId: number): SleepRoutineContext {
  const defaultCategories = sectionsWith(USUAL_STEPS, memberLanguage(memberId))
  return { routines: routinesOf(memberId), defaultCategories }
}

function contentIn(body: unknown): RoutineContent {
  const routine = (body ?? {}) as Partial<SleepRoutine>
  const { title, remindEarly, notificationTime, categories } = routine
  if (typeof title !== 'string' || !title.trim() || title.length > LONGEST_TITLE) throw new Refusal(400)
  if (typeof remindEarly !== 'boolean' || !isTime(notificationTime) || !Array.isArray(categories))
    throw new Refusal(400)
  return {
    title,
    remindEarly,
    notificationTime,
    notificationId: notificationIdIn(routine),
    steps: stepsIn(categories),
  }
}

const isTime = (time: unknown): time is string =>
  typeof time === 'string' && /^([01]\d|2[0-3]):[0-5]\d$/.test(time)

function stepsIn(categories: Partial<SleepRoutine['categories'][number]>[]) {
  const steps = categories.flatMap((category) => category?.steps ?? [])
  return steps.filter((step) => step?.active === true && Number.isSafeInteger(step.id)).map(({ id }) => id)
}

/** Of the range that the phones keep for sleep routines. */
function notificationIdIn({ notificationId: id = null }: Partial<SleepRoutine>) {
  if (id !== null && !(Number.isSafeInteger(id) && id >= 7000 && id <= 7999)) throw new Refusal(400)
  return id
}

function localIdIn(body: unknown) {
  const { localId } = body as { localId?: unknown }
  if (localId !== undefined && (typeof localId !== 'string' || localId.length > 50)) throw new Refusal(400)
  return localId
}
