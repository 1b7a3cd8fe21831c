import type { HabitDataEntry, HabitSubValue } from '../habits/habit.ts'

/** One thing that members can complete and the server counts, as the catalogue lists it. */
export interface ActivityDefinition {
  /** The name by which the server knows it, such as COMPLETED_BREATHING. */
  name: string
  id?: number
  type?: ActivityType
  /** The text key of its name in lists. */
  displayKey?: string
  /** Selects the icon and colour where completed actions are listed. */
  actionClass?: string
  /** The text key of a completed one. */
  actionTitle?: string
  /** It counts for today's actions and the levels. */
  isSkillActivity?: boolean
  /** The text key of its own title. */
  activityDisplay?: string
  /** The same as `name`, where there is one. */
  activityName?: string
  /** The care team cannot give it as homework. */
  excludeFromHw?: boolean
  habitId?: number
  /** Only of the collection: the names of what can be done in one. */
  relatedActivities?: string[]

  // Only of relaxation exercises:
  meditationId?: number
  title?: string
  description?: string
  shortDescription?: string
  imageUrl?: string
}

export type ActivityType =
  | 'account'
  | 'goals'
  | 'thoughts'
  | 'social'
  | 'my_tools'
  | 'group_session'
  | 'collection'
  | 'completed-module'
  | 'relax'

/** What is recorded: the activity's name, or a copy of its catalogue entry that says more. */
export type RecordedActivity = string | (ActivityDefinition & { metadata?: ActivityMetadata })

export type ActivityMetadata =
  | {
      type: 'collection'
      collection: number | string
      item: number | string
      title: string
      itemType: string
    }
  | { type: 'viewGroupSession'; title: string; pathDayId: number }

/** Where the member started the activity. */
export type ActivitySource = 'COLLECTIONS' | 'CALMING_STRATEGIES' | 'SLEEP_ROUTINES'

/** A completed activity on its way to the server. */
export interface OfflineActivity {
  /** By which the server knows it again when a reply got lost. */
  localId: string
  activity: RecordedActivity
  timestamp: string
  recommendationId?: number
  source?: ActivitySource
  /** Done with a network: a journey has counted on it, and goes on with it however late the server gets it. */
  wasOnline?: boolean
}

export interface ActivityContext {
  /** What was done today, by activity name. */
  dailyActivities?: Record<string, ActivityRecord[]>
}

export interface ActivityRecord {
  activityId?: number
  recordedAt: string
  recordedAtString?: string
  /** Of one that this phone has recorded. */
  localId?: string
}

/** What the server knows of a span of days. */
export interface ActivityHistory {
  /** By activity name. */
  activityHistory: Record<string, PastActivity[]>
  dailyHabitData: {
    habitSubValues: HabitSubValue[]
    /** By day string and habit name. */
    data: Record<string, Record<string, HabitDataEntry[]>>
  }
}

export interface PastActivity {
  uniqueId: number | string
  activityName: string
  date: number | string
  title?: string | null
  pathDayId?: number
}
