import type { ActivityHistory, PastActivity } from '../../www/js/clientservices/activities/activity.ts'
import { entriesSince } from '../habits/entries.ts'
import { feelingsOf } from '../habits/feelings.ts'
import { habitsFor } from '../habits/trackedHabits.ts'
import { activitiesBetween, type KeptActivity } from './records.ts'

/** Under which names the history lists what was done in a collection, by the kind of the item. */
const IN_COLLECTIONS: Record<string, string> = {
  AUDIO: 'COLLECTION_AUDIO_PLAYED',
  BRIGHTCOVE_VIDEO: 'COLLECTION_VIDEO_PLAYED',
  URL: 'COLLECTION_URL_OPENED',
  MEDITATION: 'COLLECTION_MEDITATION_COMPLETED',
  GOAL: 'COLLECTION_GOAL_ADDED',
  THOUGHT: 'COLLECTION_THOUGHT_COMPLETED',
  HOPE: 'COLLECTION_HOPE_POSTED',
  GUIDED_JOURNEY: 'COLLECTION_GUIDED_JOURNEY_OPENED',
  TOOL_KIT: 'COLLECTION_TOOLKIT_COMPLETED',
  CHAT_GROUP: 'COLLECTION_CHAT_GROUP_OPENED',
  DEEP_LINK: 'COLLECTION_DEEP_LINK_OPENED',
}

const HALF_A_DAY = 12 * 60 * 60 * 1000

export function historyOf(
  memberId: number,
  start: number,
  end: number,
  dayOf: (time: number) => string,
): ActivityHistory {
  const activityHistory: Record<string, PastActivity[]> = {}
  for (const kept of activitiesBetween(memberId, start, end)) {
    const past = pastActivity(kept)
    ;(activityHistory[past.activityName] ??= []).push(past)
  }
  return {
    activityHistory,
    dailyHabitData: {
      habitSubValues: feelingsOf(memberId),
      data: ratingsByDay(memberId, start, end, dayOf),
    },
  }
}

function pastActivity({ id, name, recordedAt, metadata }: KeptActivity): PastActivity {
  const { title, itemType, pathDayId } = JSON.parse(metadata ?? '{}')
  // Without an item the collection was looked at. Ratings are listed as what they are.
  const inCollection = itemType ? (IN_COLLECTIONS[itemType] ?? name) : 'COLLECTION_VIEWED'
  const activityName = name === 'COLLECTION' ? inCollection : name
  return { uniqueId: id, activityName, date: recordedAt, title, pathDayId }
}

/** Every day has a record, also one on which nothing was rated. */
function ratingsByDay(memberId: number, start: number, end: number, dayOf: (time: number) => string) {
  const data: ActivityHistory['dailyHabitData']['data'] = {}
  const habits = habitsFor(memberId)
  // In whole days a clock change could skip one.
  for (let time = start; time < end; time += HALF_A_DAY) data[dayOf(time)] = {}
  data[dayOf(end)] = {}
  for (const entry of entriesSince(memberId, start)) {
    if (entry.experiencedAt > end) continue
    const { name = '' } = habits.find(({ id }) => id === entry.habitId) ?? {}
    const day = (data[dayOf(entry.experiencedAt)] ??= {})
    ;(day[name] ??= []).push(entry)
  }
  return data
}
