import { MOOD_HABIT_ID, type HabitData } from '../habits/habit.ts'
import { dayNumber, dayString, timeOfDay } from './chartDays.ts'

/** One mood in a chart. */
export interface MoodPoint {
  /** Its day, and as a fraction its time of day. */
  place: number
  /** From 1, the heaviest, to 7. */
  value: number
}

const moodsOf = (data: HabitData, day: string) =>
  (data[day]?.[MOOD_HABIT_ID] ?? []).filter(({ valueInt }) => valueInt !== undefined)

/** The days that have moods, in order. */
export function moodDays(data: HabitData) {
  return Object.keys(data)
    .filter((day) => moodsOf(data, day).length > 0)
    .map(dayNumber)
    .sort((one, other) => one - other)
}

/**
 * The moods from one day to another in order of time, with those of the nearest day on either side: the line runs
 * on to them. However many years there are, only these become points.
 */
export function moodPoints(
  data: HabitData,
  days: readonly number[],
  first: number,
  last: number,
): MoodPoint[] {
  const start = days.findLastIndex((day) => day < first)
  const end = days.findIndex((day) => day > last)
  return days
    .slice(Math.max(0, start), end < 0 ? undefined : end + 1)
    .flatMap((day) =>
      moodsOf(data, dayString(day)).map((entry) => ({
        place: day + timeOfDay(entry.experiencedAt),
        value: entry.valueInt!,
      })),
    )
    .sort((one, other) => one.place - other.place)
}

/** The mean mood of each day that has one, to the nearest step of the scale. */
export function moodAverages(data: HabitData): Record<string, number> {
  const averages = Object.keys(data).flatMap((day) => {
    const moods = moodsOf(data, day).map(({ valueInt }) => valueInt!)
    return moods.length > 0 ? [[day, Math.round(mean(moods))] as const] : []
  })
  return Object.fromEntries(averages)
}

function mean(values: number[]) {
  return values.reduce((sum, value) => sum + value, 0) / values.length
}

/** Half a step of the scale is a difference that members notice. */
const NOTICEABLE = 0.5

/** A single evening says little about a week. */
const LEAST_DAYS = 3

/** The mean mood of the week that ends on a day. Nothing when too few of its days have moods. */
function meanOfWeek(data: HabitData, lastDay: number) {
  const days = Array.from({ length: 7 }, (_, back) => moodsOf(data, dayString(lastDay - back)))
  if (days.filter((moods) => moods.length > 0).length < LEAST_DAYS) return undefined
  return mean(days.flat().map(({ valueInt }) => valueInt!))
}

/** How the week that ends on a day was beside the one before. Nothing when one of them has too few moods. */
export function moodTrend(data: HabitData, lastDay: number): 'lighter' | 'heavier' | 'alike' | undefined {
  const [latest, before] = [meanOfWeek(data, lastDay), meanOfWeek(data, lastDay - 7)]
  if (latest === undefined || before === undefined) return undefined
  const change = latest - before
  if (Math.abs(change) < NOTICEABLE) return 'alike'
  return change > 0 ? 'lighter' : 'heavier'
}
