import { service } from '../../foundation/reactive.ts'
import type { DateLike } from '../../helpers/dates.ts'
import { GeneralService } from '../core/generalService.ts'
import { MemberService } from '../core/memberService.ts'
import {
  MOOD_HABIT_ID,
  type HabitAndValues,
  type HabitContext,
  type HabitDataEntry,
  type HabitSubValue,
  type HabitValue,
} from './habit.ts'

/** What the member tracks, and every rating by day. */
export abstract class HabitRecords extends MemberService {
  protected readonly general = service(GeneralService)
  /** Mood stands first. */
  accountHabits: HabitAndValues[] = this.stored('accountHabits', () => [])
  /** By value id. */
  accountHabitValues: Record<number, HabitValue> = this.held('accountHabitValues', () => ({}))
  /** Entries by day string and habit id. */
  habitData: Record<string, Record<string, HabitDataEntry[]>> = this.stored('habitData', () => ({}))
  recentFeelings: HabitSubValue[] = this.stored('recentFeelings', () => [])
  potentialHabits: HabitAndValues[] = this.held('potentialHabits', () => [])

  override async initFromLocalStorage() {
    await super.initFromLocalStorage()
    this.indexValues()
  }

  setHabitContext(context?: HabitContext) {
    const habits = [...(context?.habitValues ?? [])].sort((one, other) => one.ordinate - other.ordinate)
    this.accountHabits = habits.map((habit, ordinate) => ({ ...habit, ordinate }))
    this.indexValues()
    this.habitData = {}
    this.addHabitData(context?.habitData)
    this.store('accountHabits')
    this.store('habitData')
  }

  /** Takes entries from the server. Those of habits that the member no longer tracks are left out. */
  addHabitData(entries: HabitDataEntry[] = []) {
    for (const entry of entries) {
      const habit = this.getHabitOfEntry(entry)
      if (!habit) continue
      const day = (this.habitData[this.dayOf(entry.experiencedAt)] ??= {})
      const list = (day[habit.id] ??= [])
      if (!list.some(({ id }) => id === entry.id)) list.push(entry)
    }
  }

  /** Habits that the member can add. */
  setPotentialAccountHabits(habits: HabitAndValues[] = []) {
    this.potentialHabits = habits
  }

  getPotentialAccountHabits() {
    return this.potentialHabits
  }

  getPotentialAccountHabitById(id: number) {
    return this.potentialHabits.find((habit) => habit.id === id)
  }

  getAccountHabits() {
    return this.accountHabits
  }

  getAccountHabitById(id: number | string) {
    return this.accountHabits.find((habit) => habit.id === Number(id))
  }

  /** By its English name. */
  getAccountHabitValues(name: string) {
    return this.accountHabits.find((habit) => habit.name === name)
  }

  /** A step of a scale, unless it was taken out of the scale. */
  getHabitValueById(id: number) {
    const value = this.accountHabitValues[id]
    return value?.active ? value : undefined
  }

  getHabitData() {
    return this.habitData
  }

  getHabitDataList(habit: { id: number }, date: DateLike): HabitDataEntry[] | undefined {
    return this.habitData[this.dayOf(date)]?.[habit.id]
  }

  getHabitDataByHabitId(date: DateLike, habitId: number) {
    return this.getHabitDataList({ id: habitId }, date)?.[0]
  }

  getAllMoodHabitData() {
    return Object.values(this.habitData).flatMap((day) => day[MOOD_HABIT_ID] ?? [])
  }

  /** The English name of today's newest mood, such as "Very Good"; "?" when there is none. */
  getTodaysLastMoodEntry() {
    const today = this.getHabitDataList({ id: MOOD_HABIT_ID }, Date.now()) ?? []
    const newest = [...today].sort((one, other) => other.recordedAt - one.recordedAt)[0]
    return (newest && this.getHabitValueById(newest.habitValueId)?.valueString) ?? '?'
  }

  /** Whether a step of the scale meets the day's goal. */
  metGoal({ goalMinimized, goalOrdinal }: HabitAndValues, index: number) {
    return goalMinimized ? index <= goalOrdinal : index >= goalOrdinal
  }

  isCustomHabit({ creatorId }: Pick<HabitAndValues, 'creatorId'>) {
    return creatorId !== 1
  }

  protected getHabitOfEntry({ habitValueId }: HabitDataEntry) {
    const value = this.getHabitValueById(habitValueId)
    return value && this.getAccountHabitById(value.habitId)
  }

  private dayOf(date: DateLike) {
    return this.general.getDayString(new Date(date))
  }

  private indexValues() {
    const values = this.accountHabits.flatMap((habit) => habit.habitValues)
    this.accountHabitValues = Object.fromEntries(values.map((value) => [value.id, value]))
  }
}
