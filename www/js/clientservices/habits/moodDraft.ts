import type { HabitSubValue } from './habit.ts'

declare module '../core/drafts.ts' {
  interface DraftForms {
    /** For now. */
    mood: MoodDraft
    /** For a time that the member has picked, by its day. */
    [mood: `mood ${string}`]: MoodDraft
  }
}

/** For now, or in the day of which it tells. */
export type MoodPlace = 'mood' | `mood ${string}`

/** A mood that the member has not saved yet. */
export interface MoodDraft {
  valueIndex: number
  notes: string
  feelings: HabitSubValue[]
  chosenAt: number
}
