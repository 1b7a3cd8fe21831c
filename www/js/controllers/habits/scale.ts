import type { HabitDraft, HabitGoal } from '../../clientservices/habits/habit.ts'

/**
 * A tap on the face of a value: it meets the goal from now on, or no longer. There is always one value that does,
 * the best; only a single value goes back and forth.
 */
export function goalByTap({ goalOrdinal, goalMinimized }: HabitGoal, values: number, tapped: number) {
  if (goalMinimized) {
    if (tapped === 0) return 0
    return tapped <= goalOrdinal ? tapped - 1 : tapped
  }
  if (tapped < goalOrdinal) return tapped
  if (values === 1) return 1 - goalOrdinal
  return Math.min(tapped + 1, values - 1)
}

/** The values that did not meet the goal are now those that do. This may leave none. */
export function flippedGoal({ goalOrdinal, goalMinimized }: HabitGoal): HabitGoal {
  return { goalMinimized: !goalMinimized, goalOrdinal: goalOrdinal + (goalMinimized ? 1 : -1) }
}

/** The last value stays, without its text. */
export function removeValue(habit: HabitDraft, index: number) {
  if (habit.habitValues.length === 1) {
    habit.habitValues[0]!.valueString = ''
    return
  }
  habit.habitValues.splice(index, 1)
  habit.goalOrdinal = Math.min(habit.goalOrdinal, habit.habitValues.length - 1)
}

export function moveValue({ habitValues }: HabitDraft, from: number, to: number) {
  if (to < 0 || to >= habitValues.length) return
  habitValues.splice(to, 0, ...habitValues.splice(from, 1))
}
