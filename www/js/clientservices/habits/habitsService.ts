import { service } from '../../foundation/reactive.ts'
import { AuthHttp } from '../core/authHttp.ts'
import { Environment } from '../core/environmentService.ts'
import { notAvailable } from '../core/notAvailable.ts'
import { MOOD_HABIT_ID, STRESS_HABIT_ID, type HabitAndValues, type HabitDataEntry } from './habit.ts'
import { HabitTexts } from './habitTexts.ts'

declare module '../../appEvents.ts' {
  interface AppEvents {
    /** The server or the phone has the new rating. */
    'event:moodRated': { habit: HabitAndValues }
    /** Habits that the member tracks: the new ones, or all when the habits screen opens. */
    'event:addedHabits': { habitIds: number[] }
  }
}

/** Mood and habits: what the member tracks, and how to rate it. */
export class HabitsService extends HabitTexts {
  private readonly authHttp = service(AuthHttp)
  private readonly environment = service(Environment)
  readonly MOOD_HABIT_ID = MOOD_HABIT_ID
  readonly STRESS_HABIT_ID = STRESS_HABIT_ID
  activeDate = this.held('activeDate', () => new Date())

  /** The day that the habits screen opens on: today, when none is given. */
  setActiveDate(date = new Date()) {
    this.activeDate = date
  }

  getActiveDate() {
    return this.activeDate
  }

  /** Older entries from the server, both days included. `addHabitData` keeps them. */
  async findHabitData(start: Date, end: Date) {
    const [startDate, endDate] = [start, +end + this.general.MILLISECONDS_IN_DAY].map((date) =>
      this.general.getDayString(date),
    )
    const address = this.address(`/habits/habitData?startDate=${startDate}&endDate=${endDate}`)
    return (await this.authHttp.get<HabitDataEntry[]>(address)).data
  }

  /** Adds a rating: a step of the habit's scale, with feelings and a note. Answers the server's entries. */
  recordHabitData(
    habit: HabitAndValues,
    valueIndex: number,
    habitSubValueIds?: number[],
    experiencedAt?: Date,
    notes?: string,
    goalMet?: boolean,
  ): Promise<HabitDataEntry[]>
  recordHabitData() {
    return notAvailable()
  }

  /** Changes a rating. */
  updateHabitData(
    habit: HabitAndValues,
    entry: HabitDataEntry,
    valueIndex: number,
    habitSubValueIds?: number[],
    experiencedAt?: Date,
    notes?: string,
    goalMet?: boolean,
  ): Promise<void>
  updateHabitData() {
    return notAvailable()
  }

  /** On the server first; there is no way to do it offline. */
  deleteHabitData(entry: HabitDataEntry): Promise<void>
  deleteHabitData() {
    return notAvailable()
  }

  /** Changes the note on the server only. */
  updateHabitDataNotes(habitDataId: number, notes: string) {
    return this.authHttp.post(this.address('/habits/updateNotes'), { habitDataId, notes })
  }

  /** Fetches feelings that the mood habit does not hold yet. */
  getHabitSubValues(ids: number[]): Promise<void>
  getHabitSubValues() {
    return notAvailable()
  }

  /** Asks whether a mood that was not saved may be given up. */
  confirmLeaveMood() {
    return Promise.resolve(true)
  }

  /** Imports what the phone's health data has new. */
  initHealthKit() {}

  /** Adds a finished exercise to the phone's health data. */
  saveMindfulMinutes(seconds: number): void
  saveMindfulMinutes() {}

  private address(path: string) {
    return this.environment.serverURL + path
  }
}
