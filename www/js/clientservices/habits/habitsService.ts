import { service } from '../../foundation/reactive.ts'
import { MemberService, type ContextParts } from '../core/memberService.ts'
import { RecentChanges } from '../memberSession/recentChanges.ts'
import { OverlayService } from '../shell/overlayService.ts'
import {
  meetsGoal,
  MOOD_HABIT_ID,
  STRESS_HABIT_ID,
  type HabitAndValues,
  type HabitContext,
  type HabitDataEntry,
  type HabitValue,
} from './habit.ts'
import { HabitDataService } from './habitDataService.ts'

declare module '../../appEvents.ts' {
  interface AppEvents {
    /** Habits that the member tracks: the new ones, or all when the habits screen opens. */
    'event:addedHabits': { habitIds: number[] }
  }
}

/** What the member tracks, mood included, and what they could track. */
export class HabitsService extends MemberService {
  private readonly overlays = service(OverlayService)
  private isAskingToLeave = false
  readonly MOOD_HABIT_ID = MOOD_HABIT_ID
  readonly STRESS_HABIT_ID = STRESS_HABIT_ID
  /** Mood stands first. */
  accountHabits: HabitAndValues[] = this.stored('accountHabits', () => [])
  /** By value id. */
  private readonly accountHabitValues: Record<number, HabitValue> = this.derived(() =>
    Object.fromEntries(
      this.accountHabits.flatMap(({ habitValues }) => habitValues.map((value) => [value.id, value])),
    ),
  )
  potentialHabits: HabitAndValues[] = this.held('potentialHabits', () => [])
  protected override readonly contextParts: ContextParts = {
    habitContext: { form: {}, take: (habits) => this.setHabitContext(habits) },
    potentialHabits: { form: [], take: (habits) => this.setPotentialAccountHabits(habits) },
  }
  /** Added or changed; removed from the list without the habit. */
  readonly changes = new RecentChanges<{ id: number; habit?: HabitAndValues }>()
  /** The ids of all but mood, as the member has sorted them. */
  readonly orders = new RecentChanges<number[]>()
  /** Own ones, for good. */
  readonly deleted = new RecentChanges<number>()
  /** The day that the habits screen shows; today, when there is none. */
  activeDate: Date | undefined = this.held('activeDate', () => undefined)
  /** Habits were added or removed: the habits screen fetches its entries anew. */
  needsReload = this.held('needsReload', () => false)

  override async initFromLocalStorage() {
    await super.initFromLocalStorage()
    // Damaged habits fail here, and not on the screens.
    void this.accountHabitValues
  }

  setHabitContext(context?: HabitContext) {
    const habits = this.changes.latest.reduce(
      (list, { id, habit = [] }) => list.filter((known) => known.id !== id).concat(habit),
      context?.habitValues ?? [],
    )
    habits.sort((one, other) => one.ordinate - other.ordinate)
    this.accountHabits = this.asSorted(habits).map((habit, ordinate) => ({ ...habit, ordinate }))
    this.storeAccountHabits()
    service(HabitDataService).setHabitData(context?.habitData)
  }

  private asSorted(habits: HabitAndValues[]) {
    const order = this.orders.latest.at(-1)
    if (!order) return habits
    const placeOf = ({ id }: HabitAndValues) =>
      id === MOOD_HABIT_ID ? -1 : order.includes(id) ? order.indexOf(id) : order.length
    return habits.sort((one, other) => placeOf(one) - placeOf(other))
  }

  /** After a change of the list, or of a habit in it. */
  storeAccountHabits() {
    this.store('accountHabits')
  }

  /** Habits that the member can add, beside those that are known already. */
  setPotentialAccountHabits(habits: HabitAndValues[] = []) {
    const deleted = this.deleted.latest
    const added = habits.filter(({ id }) => !deleted.includes(id) && !this.getPotentialAccountHabitById(id))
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

  /** None when the member no longer tracks it. */
  getHabitOfEntry({ habitValueId }: Pick<HabitDataEntry, 'habitValueId'>) {
    const value = this.getHabitValueById(habitValueId)
    return value && this.getAccountHabitById(value.habitId)
  }

  /** Asks whether a mood that was not saved may be given up. While the question shows, no other one does. */
  async confirmLeaveMood() {
    if (this.isAskingToLeave) return false
    this.isAskingToLeave = true
    const mayLeave = await this.overlays.confirmLeaving('STAY_ON_PAGE')
    this.isAskingToLeave = false
    return mayLeave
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

  /** For the analytics, which are to read nothing that members have written. */
  builtInName(habit: Pick<HabitAndValues, 'name' | 'creatorId'>) {
    return this.isCustomHabit(habit) ? undefined : habit.name
  }
}
