export interface CalmingStrategiesContext {
  reminders: CalmingReminder[]
  /** What the app offers. */
  systemActivities?: CalmingActivity[]
}

export interface CalmingReminder {
  id: number
  title: string
  /** HH:mm */
  notificationTime: string
  /** Null while the reminder is off. */
  notificationId: number | null
  activities: CalmingActivity[]
}

/** One that is offered, or a reminder's own entry for it. */
export interface CalmingActivity {
  id: number
  calmingActivityId?: number
  name: string
  description?: string
  imageUrl?: string
  ordinate: number
  active?: boolean
  meditationActivityId?: number
  activityText?: string
}
