import type { HabitSubValue } from './habit.ts'

declare module '../core/drafts.ts' {
  interface DraftForms {
    /** For now. */
    mood: MoodDraft
    /** For another time, by its day. */
    [mood: `mood ${string}`]: MoodDraft
    /** More words for a mood that is there, by its id. */
    [change: `change of mood ${number | string}`]: MoodDraft
  }
}

/** For now, in the day of which it tells, or by the entry that it changes. */
export type MoodPlace = 'mood' | `mood ${string}` | `change of mood ${number | string}`

/** A mood that the member has not saved yet. */
export interface MoodDraft {
  valueIndex: number
  notes: string
  feelings: HabitSubValue[]
  /** The time of which it tells. */
  chosenAt: number
}

/** At whatever time. */
export const saysTheSame = (one: MoodDraft, other: MoodDraft) => contentOf(one) === contentOf(other)

const contentOf = ({ valueIndex, notes, feelings }: MoodDraft) =>
  JSON.stringify([valueIndex, notes, feelings.map(({ id }) => id)])

/** Of two that tell of the same day, the later one with all that both say: no words are lost, or there twice. */
export function joinedDraft(earlier: MoodDraft | undefined, later: MoodDraft): MoodDraft {
  if (!earlier) return later
  const [longer, shorter] = [earlier.notes, later.notes].sort((one, other) => other.length - one.length)
  // From the beginning of a line: the same words may have been gone on with.
  const notes = `\n${longer}`.includes(`\n${shorter}`) ? longer! : `${earlier.notes}\n${later.notes}`
  const isNew = ({ id }: HabitSubValue) => !earlier.feelings.some((feeling) => feeling.id === id)
  return { ...later, notes, feelings: [...earlier.feelings, ...later.feelings.filter(isNew)] }
}
