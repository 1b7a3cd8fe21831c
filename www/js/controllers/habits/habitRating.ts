import { AnalyticsService } from '../../clientservices/core/analyticsService.ts'
import { FeelingsService } from '../../clientservices/habits/feelingsService.ts'
import type { HabitAndValues, HabitDataEntry } from '../../clientservices/habits/habit.ts'
import { HabitDataService } from '../../clientservices/habits/habitDataService.ts'
import { HabitRecorder } from '../../clientservices/habits/habitRecorder.ts'
import { HabitsService } from '../../clientservices/habits/habitsService.ts'
import { HabitTexts } from '../../clientservices/habits/habitTexts.ts'
import { Controller } from '../../foundation/controller.ts'
import { service } from '../../foundation/reactive.ts'

export interface RatingOptions {
  /** The time that is rated. Now, when it is missing. */
  experiencedDate?: Date | undefined
  /** The entry to change. */
  habitDataToEdit?: HabitDataEntry | undefined
}

/** One habit, as a member rates it: the step of its scale and a note. */
export class HabitRating extends Controller {
  protected readonly habits = service(HabitsService)
  protected readonly ratings = service(HabitDataService)
  protected readonly habitTexts = service(HabitTexts)
  protected readonly feelings = service(FeelingsService)
  protected readonly recorder = service(HabitRecorder)
  private readonly analytics = service(AnalyticsService)
  readonly habit: HabitAndValues
  experiencedDate?: Date
  /** What the rating changes; a new one has none. */
  readonly habitData?: HabitDataEntry
  /** The step that the member has chosen. */
  valueIndex?: number
  habitNotes = ''
  submittingData = false
  /** The member wants to go on without a value. */
  noDataError = false

  constructor(habit: HabitAndValues, { experiencedDate, habitDataToEdit }: RatingOptions = {}) {
    super()
    this.habit = habit
    this.experiencedDate = experiencedDate
    const ofDay = this.ratings.getHabitDataByHabitId(experiencedDate ?? new Date(), habit.id)
    const entry = habitDataToEdit ?? ofDay
    const value = entry && this.habits.getHabitValueById(entry.habitValueId)
    const isChange = habit.frequency === 1 || (habitDataToEdit && !experiencedDate)
    if (!value || !isChange) return
    this.habitData = entry
    this.valueIndex = value.ordinate
    this.habitNotes = entry.habitDataNotes?.notes ?? ''
  }

  /** What the steps are called. */
  readonly steps = this.derived(() =>
    this.habit.habitValues.map((value) => this.habitTexts.getHabitDisplayFromValue(this.habit, value).trim()),
  )

  getInteracted() {
    return this.valueIndex !== undefined
  }

  track(event: string) {
    this.analytics.eventTrack(event, { category: 'habits', label: this.habits.builtInName(this.habit) })
  }
}
