import type { HabitGoal } from '../../clientservices/habits/habit.ts'

/** The share of the bar that stands for no entry. */
export const EMPTY_ZONE = 0.1
const LARGEST_KNOB = 30

/** `position`: 0 for no entry, then the steps of the scale from 1. All results are shares of the width. */
export function knobPlace(position: number, steps: number, zone = EMPTY_ZONE) {
  return position === 0 ? zone / 2 : zone + ((position - 0.5) * (1 - zone)) / steps
}

/** Where the steps that meet the goal meet the others. */
export function goalBorder({ goalOrdinal, goalMinimized }: HabitGoal, steps: number, zone = EMPTY_ZONE) {
  const before = Math.min(Math.max(goalOrdinal + (goalMinimized ? 1 : 0), 0), steps)
  return zone + ((1 - zone) * before) / steps
}

export function positionAt(place: number, steps: number, zone = EMPTY_ZONE) {
  if (place < zone) return 0
  return Math.min(Math.floor((steps * (place - zone)) / (1 - zone)) + 1, steps)
}

/** As large as a step and the zone allow. */
export function knobSize(width: number, steps: number, zone = EMPTY_ZONE) {
  const room = Math.min(zone ? width * zone : Infinity, (width * (1 - zone)) / steps)
  let size = LARGEST_KNOB
  while (size > room) size *= 0.8
  return size
}
