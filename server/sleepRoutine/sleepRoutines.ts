import type { FastifyInstance, FastifyRequest } from 'fastify'
import { bedTimeOf } from '../../www/js/clientservices/sleepRoutine/bedTime.ts'
import type {
  SleepRoutine,
  SleepRoutineCategory,
  SleepRoutineContext,
} from '../../www/js/clientservices/sleepRoutine/sleepRoutine.ts'
import { memberLanguage } from '../account/memberTexts.ts'
import { field, text } from '../ground/input.ts'
import { Refusal } from '../ground/refusal.ts'
import type { Subsystem } from '../subsystem.ts'
import { reminderIn, toolItems } from '../toolkit/toolItems.ts'
import { isStep, sectionsWith, USUAL_STEPS } from './steps.ts'

const LONGEST_TITLE = 40

const routines = toolItems({
  address: '/account/sleepRoutines/routines',
  read: (request) => ({
    title: text(request, 'title', LONGEST_TITLE),
    ...reminderIn(request),
    remindEarly: field(request, 'remindEarly') === true,
    steps: stepsIn(request),
  }),
  show: ({ steps, ...routine }, memberId): SleepRoutine => ({
    ...routine,
    bedTime: bedTimeOf(routine),
    categories: sectionsWith(steps, memberLanguage(memberId)),
  }),
})

/** The numbers of the active ones. */
function stepsIn(request: FastifyRequest) {
  const categories = field(request, 'categories')
  if (!Array.isArray(categories)) throw new Refusal(400)
  const steps = (categories as SleepRoutineCategory[])
    .flatMap((category) => category.steps)
    .filter(({ active }) => active)
    .map(({ id }) => id)
  if (!steps.every(isStep)) throw new Refusal(400)
  return steps
}

const contextOf = (memberId: number): SleepRoutineContext => ({
  routines: routines.of(memberId),
  defaultCategories: sectionsWith(USUAL_STEPS, memberLanguage(memberId)),
})

/** How members get to sleep, and when they are reminded of it. */
export const sleepRoutines: Subsystem = {
  context: ({ id }) => ({ sleepRoutineContext: contextOf(id) }),
  routes(app: FastifyInstance) {
    app.get('/account/sleepRoutines', ({ member }) => contextOf(member.id))
    routines.offlineRoute(app)
    routines.routes(app)
  },
}
