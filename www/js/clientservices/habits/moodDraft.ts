import type { HabitSubValue } from './habit.ts'

declare module '../core/drafts.ts' {
  interface DraftForms {
    mood: MoodDraft
    /** For an earlier day, by its name. */
    [mood: `mood ${string}`]: MoodDraft
  }
}

/** A mood that the member has not saved yet. */
export interface MoodDraft {
  valueIndex: number
  notes: string
  feelings: HabitSubValue[]
  /** The time that the member has picked. */
  experiencedAt?: number
  /** Without one, when the value was chosen: what was felt in the evening is no mood of the next morning. */
  chosenAt?: number
}
