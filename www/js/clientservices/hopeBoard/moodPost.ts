import { toRaw } from 'vue'
import { isPostType, type PostData } from '../community/postData.ts'
import type { HabitDataEntry } from '../habits/habit.ts'

/** Some days of moods, as they were when they were shared. */
export interface MoodPost {
  moodEntries: HabitDataEntry[]
  startDate: Date
  numberOfDays: number
}

const DAY = 24 * 60 * 60_000
/** More columns would have no room. */
const MOST_DAYS = 31

const read = new WeakMap<PostData, MoodPost | undefined>()

/** Nothing for other posts, and where what hangs on the post cannot be read. */
export function getMoodPost(data?: PostData) {
  if (!data || !isPostType(data, 'Mood')) return undefined
  const key = toRaw(data)
  // A list asks for it with every redraw.
  if (!read.has(key)) read.set(key, parsed(data))
  return read.get(key)
}

function parsed({ data = '', startDate = '', numberOfDays }: PostData): MoodPost | undefined {
  const [start, days] = [new Date(startDate), Number(numberOfDays)]
  if (Number.isNaN(start.getTime()) || !Number.isInteger(days) || days < 1 || days > MOST_DAYS)
    return undefined
  try {
    const entries: unknown = JSON.parse(data)
    if (!Array.isArray(entries)) return undefined
    const moodEntries = entries.filter((entry) => !Number.isNaN(timeOf(entry as HabitDataEntry)))
    return { moodEntries: moodEntries as HabitDataEntry[], startDate: start, numberOfDays: days }
  } catch {
    return undefined
  }
}

export const timeOf = (entry: HabitDataEntry | null) => Date.parse(entry?.experiencedAtStr ?? '')

/** Days are steps of 24 hours from the start. What lies on their very edge belongs to none. */
export function entriesOfDay({ moodEntries, startDate }: MoodPost, day: number) {
  const start = startDate.getTime() + day * DAY
  return moodEntries.filter((entry) => timeOf(entry) > start && timeOf(entry) < start + DAY)
}
