import type { FastifyInstance, FastifyRequest } from 'fastify'
import type {
  CalmingActivity,
  CalmingReminder,
  CalmingStrategiesContext,
} from '../../www/js/clientservices/calmingStrategies/calmingReminder.ts'
import { memberLanguage } from '../account/memberTexts.ts'
import { activityNamed } from '../activities/catalogue.ts'
import { field, text } from '../ground/input.ts'
import { Refusal } from '../ground/refusal.ts'
import { picture } from '../pictures/pictures.ts'
import type { Subsystem } from '../subsystem.ts'
import { reminderIn, toolItems } from '../toolkit/toolItems.ts'
import { activityTexts } from './activityTexts.ts'

const LONGEST_TITLE = 30

/** In the order of their texts. The first ones open an exercise. */
const ACTIVITIES = [
  { id: 1, imageUrl: picture('breath'), exercise: 'COMPLETED_CALM_BREATHE' },
  { id: 2, imageUrl: picture('forest', 3), exercise: 'COMPLETED_MINDFUL_SENSES' },
  { id: 3, imageUrl: picture('noon', 1), exercise: 'COMPLETED_MUSCLE_RELAXATION' },
  { id: 4, imageUrl: picture('dawn') },
  { id: 5, imageUrl: picture('dusk', 3) },
  { id: 6, imageUrl: picture('room') },
]

function activitiesFor(memberId: number): CalmingActivity[] {
  const texts = activityTexts[memberLanguage(memberId)]!
  return ACTIVITIES.map(({ id, imageUrl, exercise }, ordinate) => ({
    id,
    ordinate,
    ...texts[ordinate]!,
    imageUrl,
    ...(exercise && { meditationActivityId: activityNamed(exercise)!.id }),
  }))
}

const reminders = toolItems({
  address: '/account/calming/reminders',
  read: (request) => ({
    title: text(request, 'title', LONGEST_TITLE),
    ...reminderIn(request),
    chosen: chosenIn(request),
  }),
  show: ({ chosen, ...reminder }, memberId): CalmingReminder => ({
    ...reminder,
    activities: activitiesFor(memberId).map((activity) => ({
      ...activity,
      id: reminder.id * 100 + activity.id,
      calmingActivityId: activity.id,
      active: chosen.includes(activity.id),
    })),
  }),
})

function chosenIn(request: FastifyRequest) {
  const activities = field(request, 'activities')
  if (!Array.isArray(activities)) throw new Refusal(400)
  const chosen = (activities as CalmingActivity[])
    .filter(({ active }) => active)
    .map(({ calmingActivityId }) => calmingActivityId!)
  if (!chosen.every((id) => ACTIVITIES.some((activity) => activity.id === id))) throw new Refusal(400)
  return chosen
}

const contextOf = (memberId: number): CalmingStrategiesContext => ({
  reminders: reminders.of(memberId),
  systemActivities: activitiesFor(memberId),
})

/** What calms a member, and when they are reminded of it. */
export const calmingStrategies: Subsystem = {
  context: ({ id }) => ({ calmingStrategiesContext: contextOf(id) }),
  routes(app: FastifyInstance) {
    app.get('/account/calming', ({ member }) => contextOf(member.id))
    reminders.offlineRoute(app)
    reminders.routes(app)
  },
}
