import { MemberService } from '../core/memberService.ts'

export interface HabitContext {
  habitValues?: HabitAndValues[]
  habitData?: unknown[]
}

export interface HabitAndValues {
  id: number
  ordinate: number
}

export class HabitsService extends MemberService {
  accountHabits: HabitAndValues[] = this.stored('accountHabits', () => [])
  /** Entries by day string and habit id. */
  habitData: Record<string, Record<string, unknown[]>> = this.stored('habitData', () => ({}))
  /** Entries that wait to be sent. */
  offlineHabitData: unknown[] = this.stored('offlineHabitData', () => [])
  recentFeelings: unknown[] = this.stored('recentFeelings', () => [])
  activeDate = this.held('activeDate', () => new Date())
  potentialHabits: HabitAndValues[] = this.held('potentialHabits', () => [])

  setHabitContext(context?: HabitContext) {
    this.accountHabits = context?.habitValues ?? []
    this.store('accountHabits')
  }

  /** Habits that the member can add. */
  setPotentialAccountHabits(habits: HabitAndValues[] = []) {
    this.potentialHabits = habits
  }

  /** The day that the habits screen opens on: today, when none is given. */
  setActiveDate(date = new Date()) {
    this.activeDate = date
  }

  /** Imports what the phone's health data has new. */
  initHealthKit() {}
}
