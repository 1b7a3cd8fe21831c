import { MOOD_HABIT_ID, STRESS_HABIT_ID, type HabitAndValues } from '../habits/habit.ts'

/** Kinds of activities in the order of their buckets. */
export const potentialActivities = ['Relax', 'Thoughts', 'Experiments'] as const

/** What can stand below the moods, one bar a day: a habit by its id, or how much was done of a kind. */
export type OverlayChoice = { habitId: number } | { activity: number }

export function overlayChoices(habits: readonly Pick<HabitAndValues, 'id'>[]): OverlayChoice[] {
  return [
    ...habits
      .filter(({ id }) => id !== MOOD_HABIT_ID && id !== STRESS_HABIT_ID)
      .map(({ id }) => ({ habitId: id })),
    ...potentialActivities.map((_, activity) => ({ activity })),
  ]
}

const LOWEST_BAR = 20
const HIGHEST_RISE = 75

export function habitBarHeight(step: number, steps: number) {
  return LOWEST_BAR + (step / steps) * HIGHEST_RISE
}

/** More than three are as good as three. */
export function activityBarHeight(count: number) {
  return LOWEST_BAR + (Math.min(count, 3) / 3) * HIGHEST_RISE
}
