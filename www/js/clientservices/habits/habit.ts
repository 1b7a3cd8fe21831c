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
  /** The unit of a counted amount, if it has one. */
  display?: string
  active: boolean
}

/** A habit of the member's own, as they make or change it. New values have a text only. */
export interface HabitDraft
  extends HabitGoal, Partial<Omit<HabitAndValues, 'habitValues' | keyof HabitGoal>> {
  name: string
  /** By which the server knows a new habit again when its reply got lost. */
  localId?: string
  habitValues: (Partial<HabitValue> & Pick<HabitValue, 'valueString'>)[]
}

/** A feeling. */
export interface HabitSubValue {
  id: number
  valueString: string
  display: string
}

/** By which a rating is known: the server's id, which one that still waits lacks, and the phone's own. */
export interface HabitDataIds {
  id?: number
  localId?: string
}

/** One rating of one habit. */
export interface HabitDataEntry extends HabitDataIds {
  habitId?: number
  habitValueId: number
  habitSubValueIds?: number[]
  experiencedAt: number | string
  experiencedAtStr?: string
  recordedAt: number
  habitDataNotes?: { notes?: string }
  valueInt?: number
  valueString?: string
}

/** A rating that waits for the server. */
export interface OfflineHabitData extends HabitDataEntry {
  /** It changes an entry that the server has. */
  update: boolean
  goalMet?: boolean
  /** How the entry was listed before the change: it goes back to that when the server refuses the change. */
  before?: HabitDataEntry
  /** Made with a network: a journey has counted on it, and goes on with it however late the server gets it. */
  wasOnline?: boolean
  /** Deleted before the server has answered it: it is to be deleted there, too. */
  isRemoved?: boolean
}

/** A rating, or with `habitDataId` or `localId` the change of one, as the screens put it together. */
export interface HabitPostData {
  habitDataId?: number
  localId?: string
  habitId: number
  habitValueId: number
  /** Now, when it is missing. An entry that is changed keeps its own. */
  experiencedAt?: Date
  goalMet: boolean
  notes?: string
  habitSubValueIds?: number[]
}

/** By day string and habit id. Within a day, what was made on this phone stands first. */
export type HabitData = Record<string, Record<string, HabitDataEntry[]>>

/** Where the day's goal lies on a habit's scale. */
export type HabitGoal = Pick<HabitAndValues, 'goalOrdinal' | 'goalMinimized'>

export function meetsGoal({ goalOrdinal, goalMinimized }: HabitGoal, step: number) {
  return goalMinimized ? step <= goalOrdinal : step >= goalOrdinal
}

export interface HabitContext {
  habitValues?: HabitAndValues[]
  habitData?: HabitDataEntry[]
}

export const MOOD_HABIT_ID = 1
export const SLEEP_HABIT_ID = 2
export const EXERCISE_HABIT_ID = 3
export const EATING_HABIT_ID = 4
export const WATER_HABIT_ID = 5
export const CAFFEINE_HABIT_ID = 6
export const ALCOHOL_HABIT_ID = 7
export const OUTDOORS_HABIT_ID = 8
export const FAMILY_HABIT_ID = 9
export const FRIENDS_HABIT_ID = 10
export const HOBBIES_HABIT_ID = 13
export const MEDITATION_HABIT_ID = 16
export const STRESS_HABIT_ID = 19
export const MENSTRUATION_HABIT_ID = 20
