import { service } from '../../foundation/reactive.ts'
import { addDays, type DateLike } from '../../helpers/dates.ts'
import { GeneralService } from '../core/generalService.ts'
import { MemberService, type ContextParts } from '../core/memberService.ts'
import {
  meetsGoal,
  MOOD_HABIT_ID,
  type HabitAndValues,
  type HabitContext,
  type HabitData,
  type HabitDataEntry,
  type HabitValue,
} from './habit.ts'
import { isSameEntry } from './habitDays.ts'

/** What the member tracks, and every rating by day. */
export abstract class HabitRecords extends MemberService {
  protected readonly general = service(GeneralService)
  /** Mood stands first. */
  accountHabits: HabitAndValues[] = this.stored('accountHabits', () => [])
  /** By value id. */
  accountHabitValues: Record<number, HabitValue> = this.held('accountHabitValues', () => ({}))
  habitData: HabitData = this.stored('habitData', () => ({}), 'habitData', entriesOfLastYear)
  potentialHabits: HabitAndValues[] = this.held('potentialHabits', () => [])
  protected override readonly contextParts: ContextParts = {
    habitContext: { form: {}, take: (habits) => this.setHabitContext(habits) },
    potentialHabits: { form: [], take: (habits) => this.setPotentialAccountHabits(habits) },
  }
  /** The day that the habits screen shows; today, when there is none. */
  private activeDate?: Date
  /** Habits were added or removed: the habits screen fetches its entries anew. */
  protected needsReload = false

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
      const list = this.listFor(entry)
      const index = list?.findIndex((listed) => isSameEntry(listed, entry)) ?? -1
      if (index < 0) list?.push(entry)
      // It was made here and its reply got lost, or it was changed on another phone.
      else list![index] = entry
    }
  }

  /** Takes all ratings of some days, by day string. A day without any counts as known, too. */
  addHabitDays(days: Record<string, HabitDataEntry[]>) {
    for (const day of Object.keys(days)) this.habitData[day] ??= {}
    this.addHabitData(Object.values(days).flat())
  }

  /** Habits that the member can add, beside those that are known already. */
  setPotentialAccountHabits(habits: HabitAndValues[] = []) {
    const added = habits.filter(({ id }) => !this.getPotentialAccountHabitById(id))
    const known = [...this.potentialHabits, ...added]
    // They may have been added on another phone.
    this.potentialHabits = known.filter(({ id }) => !this.getAccountHabitById(id))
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

  setActiveDate(date?: Date) {
    this.activeDate = date
  }

  getActiveDate() {
    return this.activeDate
  }

  requiresHabitDataReload() {
    return this.needsReload
  }

  clearHabitDataReload() {
    this.needsReload = false
  }

  /** Whether a step of the scale meets the day's goal. */
  metGoal(habit: HabitAndValues, index: number) {
    return meetsGoal(habit, index)
  }

  metGoalWithHabitData(entry: HabitDataEntry) {
    const value = this.getHabitValueById(entry.habitValueId)
    const habit = this.getHabitOfEntry(entry)
    return !!value && !!habit && this.metGoal(habit, value.ordinate)
  }

  isCustomHabit({ creatorId }: Pick<HabitAndValues, 'creatorId'>) {
    return creatorId !== 1
  }

  protected getHabitOfEntry({ habitValueId }: Pick<HabitDataEntry, 'habitValueId'>) {
    const value = this.getHabitValueById(habitValueId)
    return value && this.getAccountHabitById(value.habitId)
  }

  /** Where the entry belongs; nowhere when the member no longer tracks the habit. */
  protected listFor(entry: HabitDataEntry) {
    const habit = this.getHabitOfEntry(entry)
    if (!habit) return undefined
    const day = (this.habitData[this.dayOf(entry.experiencedAt)] ??= {})
    return (day[habit.id] ??= [])
  }

  private dayOf(date: DateLike) {
    return this.general.getDayString(new Date(date))
  }

  protected indexValues() {
    const values = this.accountHabits.flatMap((habit) => habit.habitValues)
    this.accountHabitValues = Object.fromEntries(values.map((value) => [value.id, value]))
  }
}

/** The older ones are fetched when a screen asks for them. */
function entriesOfLastYear(data: HabitData): HabitData {
  const oldest = service(GeneralService).getDayString(addDays(new Date(), -365))
  return Object.fromEntries(Object.entries(data).filter(([day]) => day >= oldest))
}
