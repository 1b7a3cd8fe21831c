import { GeneralService } from '../../clientservices/core/generalService.ts'
import { MOOD_HABIT_ID, type HabitData } from '../../clientservices/habits/habit.ts'
import { HabitDataService } from '../../clientservices/habits/habitDataService.ts'
import { HabitTexts } from '../../clientservices/habits/habitTexts.ts'
import { dayNumber, dayString } from '../../clientservices/progress/chartDays.ts'
import { DAYS_IN_SIGHT } from '../../clientservices/progress/chartView.ts'
import { moodAverages, moodDays, moodPoints, moodTrend } from '../../clientservices/progress/moodSeries.ts'
import type { MoodsInChart } from '../../components/moodChart/paintMoods.ts'
import { Controller } from '../../foundation/controller.ts'
import { service } from '../../foundation/reactive.ts'
import { dayLabel, dayText } from './dayTexts.ts'

const DAYS_OF_LINE = 60

/** The moods of the last seven days, as this phone knows them: for a card of Home. */
export class MoodWeekCtrl extends Controller implements MoodsInChart {
  private readonly general = service(GeneralService)
  private readonly ratings = service(HabitDataService)
  private readonly habitTexts = service(HabitTexts)
  private today = this.readToday()

  constructor() {
    super()
    // Home is kept over midnight.
    this.on('event:moodRated', () => (this.today = this.readToday()))
    this.on('event:appResumed', () => (this.today = this.readToday()))
    this.on('event:userContextInitialized', () => (this.today = this.readToday()))
  }

  /** The line of the chart may begin before the week. Years of entries would hold up every rating. */
  private readonly latest = this.derived(() => this.dataOfLast(DAYS_OF_LINE))
  /** By day string, of every day of the week that has a mood. */
  readonly moodAverages = this.derived(() => moodAverages(this.dataOfLast(DAYS_IN_SIGHT)))
  readonly trend = this.derived(() => moodTrend(this.ratings.getHabitData(), this.today))

  get location() {
    return this.today - DAYS_IN_SIGHT + 1
  }

  readonly days = this.derived(() =>
    Array.from({ length: DAYS_IN_SIGHT }, (_, place) => {
      const day = this.location + place
      return { day, label: dayLabel(day, this.today), text: this.textOf(day) }
    }),
  )

  readonly moods = this.derived(() => {
    return moodPoints(this.latest, moodDays(this.latest), this.location, this.today)
  })

  private dataOfLast(days: number): HabitData {
    const data = this.ratings.getHabitData()
    const names = Array.from({ length: days }, (_, back) => dayString(this.today - back))
    return Object.fromEntries(names.flatMap((day) => (data[day] ? [[day, data[day]] as const] : [])))
  }

  private textOf(day: number) {
    const moods = this.ratings.getHabitData()[dayString(day)]?.[MOOD_HABIT_ID] ?? []
    return dayText(
      day,
      moods.map((entry) => this.habitTexts.getHabitDisplayFromData(entry)),
    )
  }

  private readToday() {
    return dayNumber(this.general.getTodayString())
  }
}
