import type { HabitDataEntry } from '../habits/habit.ts'
import type { ActivityRecord, PastActivity } from './activity.ts'

/** Something that the member did on one day: a rating, a step of a goal or an activity. */
export interface DayAction {
  /** `mood`, `stress`, `health` for other habits, `goals`, or the class of the activity. */
  actionClass: string
  /** Of a rating: the habit's name, or the class of the mood or stress. */
  skillSubClass?: string
  /** Of an activity the text key, where there is one. */
  actionTitle?: string
  actionTimestamp: Date
  data?: HabitDataEntry | ActivityRecord | PastActivity
}
