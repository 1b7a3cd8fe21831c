import type { RemindedItem } from '../toolkit/reminderTool.ts'

export interface CalmingStrategiesContext {
  reminders: CalmingReminder[]
  /** What the app offers. */
  systemActivities?: CalmingActivity[]
}

export interface CalmingReminder extends RemindedItem {
  userId?: number
  activities: CalmingActivity[]
}

/** One that is offered, or a reminder's own entry for it. */
export interface CalmingActivity {
  id: number
  calmingActivityId?: number
  reminderId?: number
  userId?: number
  name: string
  description?: string
  imageUrl?: string
  ordinate: number
  active?: boolean
  meditationActivityId?: number
  activityText?: string
}
