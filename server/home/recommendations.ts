import type { FeedItem } from '../../www/js/clientservices/home/feed.ts'
import type { RELAX_EXERCISE_MAP } from '../../www/js/clientservices/relax/exerciseTitles.ts'
import { dailyActivities } from '../activities/records.ts'
import { row, rows } from '../ground/database.ts'
import { DAY } from '../ground/days.ts'
import { MOOD } from '../habits/catalogue.ts'
import { catalogue as exercises } from '../relax/catalogue.ts'

type Exercise = keyof typeof RELAX_EXERCISE_MAP

const FOR_THE_NIGHT: Exercise[] = ['COMPLETED_BEDTIME', 'COMPLETED_MINDFUL_BODY_SCAN']
const FOR_LOW_MOODS: Exercise[] = [
  ...(['COMPLETED_SELF_COMPASSION', 'COMPLETED_CALM_BREATHE', 'COMPLETED_MINDFUL_SENSES'] as const),
]
/** By the words with which onboarding suggests the goals. */
const FOR_GOALS: Partial<Record<string, Exercise[]>> = {
  gad: ['COMPLETED_DEFUSION', 'COMPLETED_MUSCLE_RELAXATION'],
  thoughts: ['COMPLETED_DEFUSION', 'COMPLETED_MINDFUL_SENSES'],
  meditation: ['COMPLETED_MINDFUL_BODY_SCAN', 'COMPLETED_UNGUIDED_MEDITATION', 'COMPLETED_BEDTIME'],
  mood: ['COMPLETED_SELF_COMPASSION', 'COMPLETED_MINDFUL_OBSERVE'],
  confidence: ['COMPLETED_POSITIVE_VISUALIZATION', 'COMPLETED_SELF_COMPASSION'],
  health: ['COMPLETED_MUSCLE_RELAXATION', 'COMPLETED_BREATHING'],
}

/** "Not Good", and what is below it. */
const FIRST_LOW_MOOD = MOOD * 100 + 4

/**
 * Two exercises for now: for the night, for a low mood and for the member's goals, then others every day. None that
 * was done. Home has cards of their own for the journey and for today's exercise.
 */
export function recommendationsFor(memberId: number): FeedItem {
  const day = Math.floor(Date.now() / DAY)
  const ofDay = (list: Exercise[] = []) => list.slice(day % (list.length || 1)).slice(0, 1)
  const fitting = [
    ...(isNight() ? FOR_THE_NIGHT : []),
    ...(isLow(memberId) ? ofDay(FOR_LOW_MOODS) : []),
    ...goalsOf(memberId).flatMap((goal) => ofDay(FOR_GOALS[goal])),
  ].map((name) => exercises.find(({ activity }) => activity!.activity === name)!)

  const first = (day % exercises.length) + 1
  const others = [...exercises.slice(first), ...exercises.slice(0, first - 1)]
  const done = dailyActivities(memberId)
  const recommendations = [...new Set([...fitting, ...others])]
    .filter(({ activity }) => !done[activity!.activity])
    .slice(0, 2)
    .map(({ activityId, title }, index) => ({
      ...{ type: 'meditation' as const, id: activityId, recommendationId: index + 1 },
      ...{ title, category: 'When you have a moment' },
    }))
  return { type: 'recommendation', recommendations }
}

/** This server runs where the member is. */
function isNight() {
  const hour = new Date().getHours()
  return hour >= 21 || hour < 5
}

function isLow(memberId: number) {
  const latest = row<{ habitValueId: number }>`SELECT habitValueId FROM habitEntries
    WHERE memberId = ${memberId} AND habitId = ${MOOD} ORDER BY experiencedAt DESC LIMIT 1`
  return !!latest && latest.habitValueId >= FIRST_LOW_MOOD
}

function goalsOf(memberId: number) {
  const chosen = rows<{ localId: string }>`SELECT localId FROM goals
    WHERE memberId = ${memberId} AND isArchived = 0 AND localId LIKE 'onboarding-%' ORDER BY id`
  return chosen.map(({ localId }) => localId.slice('onboarding-'.length))
}
