import type { HabitDataEntry } from '../../clientservices/habits/habit.ts'
import { HabitsService } from '../../clientservices/habits/habitsService.ts'
import { service } from '../../foundation/reactive.ts'
import { textOr } from '../../texts.ts'

/** From 1 (heaviest) to 7 (lightest). Nothing when only a value tells that the app does not know. */
export function moodOf({ valueInt, habitValueId }: HabitDataEntry) {
  return valueInt ?? service(HabitsService).getHabitValueById(habitValueId)?.valueInt
}

export function moodWord({ valueString = '', habitValueId }: HabitDataEntry) {
  const name = valueString || (service(HabitsService).getHabitValueById(habitValueId)?.valueString ?? '')
  return textOr(`MOOD_${name.replaceAll(' ', '_')}`, name)
}
