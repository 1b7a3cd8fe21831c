import type { ActivityDefinition } from '../activities/activity.ts'

/** An exercise of the server's catalogue. */
export interface Meditation extends ExerciseContent {
  id: number
  image?: string
  /** The activity that it counts as. */
  activity?: { id: number; activity: string }
  activityId?: number
}

interface ExerciseContent {
  title: string
  description?: string
  shortDescription?: string
  /** Markup. */
  script?: string
  /** The file of the narration, its length in seconds and its size in bytes. */
  audio?: string
  audioLength?: number
  size?: number
  videoUrl?: string
  videoLength?: number
  group?: MeditationGroup
  groupId?: number
  /** The options that its set-up offers. */
  preferences?: { id: number }[]
}

export interface MeditationGroup {
  id: number
  title: string
  description: string
  color?: string
}

/** An exercise as an entry of the activity catalogue. */
export type RelaxExercise = ActivityDefinition &
  ExerciseContent & {
    /** The activity's name. */
    activity: string
    meditationId: number
    /** Its title in older links. */
    exercise?: string
    /** A narration, and none of the three exercises that the app itself plays. */
    meditation: boolean
    preferences: { id: number }[]
  }

/** An option of exercises. The member's choice is kept as the preference of the same key. */
export interface MeditationPreference {
  id: number
  key: string
  label: string
  icon: string
  values: { id: number; value: string | number | boolean; label: string }[]
  defaultValueId: number
}
