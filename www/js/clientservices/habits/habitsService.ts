import { service } from '../../foundation/reactive.ts'
import { t } from '../../texts.ts'
import { OverlayService } from '../shell/overlayService.ts'
import { MOOD_HABIT_ID, STRESS_HABIT_ID, type HabitAndValues, type HabitDataEntry } from './habit.ts'
import { HabitFeelings } from './habitFeelings.ts'

declare module '../../appEvents.ts' {
  interface AppEvents {
    /** The server or the phone has the new or changed mood. Without a habit: a rating was deleted. */
    'event:moodRated': { habit: HabitAndValues } | undefined
    /** Habits that the member tracks: the new ones, or all when the habits screen opens. */
    'event:addedHabits': { habitIds: number[] }
  }
}

/** Mood and habits: what the member tracks, and how to rate it. */
export class HabitsService extends HabitFeelings {
  private readonly overlays = service(OverlayService)
  private isAskingToLeave = false
  readonly MOOD_HABIT_ID = MOOD_HABIT_ID
  readonly STRESS_HABIT_ID = STRESS_HABIT_ID

  /** Older entries from the server, both days included. `addHabitData` keeps them. */
  async findHabitData(start: Date, end: Date) {
    const [startDate, endDate] = [start, +end + this.general.MILLISECONDS_IN_DAY].map((date) =>
      this.general.getDayString(date),
    )
    const address = `/habits/habitData?startDate=${startDate}&endDate=${endDate}`
    return (await this.authHttp.get<HabitDataEntry[]>(address)).data
  }

  /** Asks whether a mood that was not saved may be given up. While the question shows, no other one does. */
  async confirmLeaveMood() {
    if (this.isAskingToLeave) return false
    this.isAskingToLeave = true
    const mayLeave = await this.overlays.showConfirm(t('THOUGHTS_GO_BACK_PROMPT'))
    this.isAskingToLeave = false
    return mayLeave
  }

  /** Imports what the phone's health data has new. Fulfilled when that is done, at once where there is none. */
  async initHealthKit() {
    await (await this.healthExchange())?.import()
  }

  /** Whether the phone shares its health data; `missing` where there is none. */
  async checkHealthKitAuth() {
    return (await this.healthExchange())?.access() ?? 'missing'
  }

  /** Adds a finished exercise to the phone's health data. */
  async saveMindfulMinutes(seconds: number) {
    await (await this.healthExchange())?.saveMindfulMinutes(seconds)
  }

  /** Heavy, and only for iPhones. */
  private async healthExchange() {
    if (!this.environment.isIos()) return undefined
    return service((await import('./healthExchange.ts')).HealthExchange)
  }
}
