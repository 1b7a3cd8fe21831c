/** A habit with its scale. Mood is one, too. */
export interface HabitAndValues {
  id: number
  /** English for a built-in habit, else the member's own words. */
  name: string
  /** 1 for a built-in habit. */
  creatorId: number
  /** The place in the member's list; mood stands first. */
  ordinate: number
  /** The step of the scale that meets the day's goal. */
  goalOrdinal: number
  /** Less is better. */
  goalMinimized: boolean
  /** 1 for one entry a day. */
  frequency: number
  /** `integer` for counted amounts, else named steps. */
  valueType: string
  habitValues: HabitValue[]
  /** Only of mood: the feelings that the member knows. */
  habitSubValues?: HabitSubValue[]
}

export interface HabitValue {
  /** Unique over all habits. */
  id: number
  habitId: number
  /** The place in the scale. */
  ordinate: number
  valueInt: number
  valueString: string
  /** The unit of a counted amount. */
  display: string
  active: boolean
}

/** A feeling. */
export interface HabitSubValue {
  id: number
  valueString: string
  display: string
}

/** One rating of one habit. */
export interface HabitDataEntry {
  /** The server's. One made offline has a `localId` until it is sent. */
  id?: number
  localId?: string
  habitId?: number
  habitValueId: number
  habitSubValueIds?: number[]
  experiencedAt: number | string
  experiencedAtStr?: string
  recordedAt: number
  habitDataNotes?: { notes?: string }
  valueInt?: number
  valueString?: string
  /** Of a queued one: it changes an entry that the server has. */
  update?: boolean
}

export interface HabitContext {
  habitValues?: HabitAndValues[]
  habitData?: HabitDataEntry[]
}

export const MOOD_HABIT_ID = 1
export const STRESS_HABIT_ID = 19
