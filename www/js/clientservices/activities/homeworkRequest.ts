/** Something that the care team has asked the member to do. */
export interface HomeworkRequest {
  id: number
  /** The practitioner's user id. */
  requesterId?: number
  activityCategory?: HomeworkCategory
  /** The activity of the catalogue, or the collection. Missing when any of the category will do. */
  activityId?: number
  /** The day of a journey, the step of a goal, or what the tool is to mark. */
  auxiliaryId?: number | string
  requestDate?: number | Date | null
  reminderDate?: number | Date | null
  openedAt?: number | null
  finishedAt?: number | null

  // What the app adds:
  /** When it was finished. Missing while it is open. */
  completedAt?: Date
  /** What it is about, found when the list arrives. */
  activity?: HomeworkActivity
}

export type HomeworkCategory = 'COLLECTION' | 'JOURNEY' | 'GOALS' | 'HABITS' | 'RELAX' | 'THOUGHTS'

export interface HomeworkActivity {
  /** A text key, or the name of a collection or journey as it stands. */
  displayKey?: string
  name?: string
  title?: string
  type?: string
  pathId?: number
  pathDayId?: number
}
