import type { RemindedItem } from '../toolkit/reminderTool.ts'

export interface SleepRoutineContext {
  routines: SleepRoutine[]
  /** What a new routine starts with. */
  defaultCategories?: SleepRoutineCategory[]
}

export interface SleepRoutine extends RemindedItem {
  /** HH:mm */
  bedTime: string
  /** The reminder comes half an hour before. */
  remindEarly: boolean
  categories: SleepRoutineCategory[]
}

export interface SleepRoutineCategory {
  key: string
  description: string
  steps: SleepRoutineStep[]
}

export interface SleepRoutineStep {
  id: number
  key: string
  title: string
  active?: boolean
  checked?: boolean
  meditationActivityId?: number
}
