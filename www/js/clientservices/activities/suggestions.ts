export const TOOLS = ['journeys', 'relax', 'habits', 'hope', 'thoughts', 'goals'] as const
export type Tool = (typeof TOOLS)[number]

/** What a tool suggests for the member's mood. */
export interface SuggestedActivity {
  /** A habit's id, or the name of an activity. */
  id?: number | string
  /** The text key, where the activity itself has none. */
  display?: string
}

/** One a tool, at most. */
export type SuggestedActivities = Partial<Record<Exclude<Tool, 'journeys'>, SuggestedActivity>> & {
  journeys?: { pathId: number; pathDayId: number; journeyName: string }
}
