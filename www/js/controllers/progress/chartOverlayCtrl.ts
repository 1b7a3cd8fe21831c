/*
 * Works out the bar below each day of the mood chart, for one chosen habit or kind of activity.
 * The choices are built once from the account's habits, and an index into them decides which
 * source is read: habit ratings from a service, or activities from the HistoryCtrl given at
 * construction. rotateHealthData moves the index on, and barOf and the name of the bars follow it.
 * Whether bars show at first comes from a stored setting.
 */
import { FEATURE_FLAGS, FeatureService } from '../../clientservices/core/featureService.ts'
import { HabitDataService } from '../../clientservices/habits/habitDataService.ts'
import { HabitsService } from '../../clientservices/habits/habitsService.ts'
import { HabitTexts } from '../../clientservices/habits/habitTexts.ts'
import { dayString } from '../../clientservices/progress/chartDays.ts'
import {
  activityBarHeight,
  habitBarHeight,
  overlayChoices,
  potentialActivities,
} from '../../clientservices/progress/chartOverlay.ts'
import type { BarLook } from '../../components/moodChart/paintMoods.ts'
import { Controller } from '../../foundation/controller.ts'
import { service } from '../../foundation/reactive.ts'
import { plainStore } from '../../platform/plainStore.ts'
import { t } from '../../texts.ts'
import type { HistoryCtrl } from './historyCtrl.ts'

interface Bar {
  height: number
  look: BarLook
  text?: string
}

const KEY = 'display_progress_activity_data'
const EMPTY: Bar = { height: 10, look: 'empty' }

/** What stands below the moods, to be compared with them: one habit, or one kind of activity. */
export class ChartOverlayCtrl extends Controller {
  private readonly features = service(FeatureService)
  private readonly habits = service(HabitsService)
  private readonly habitTexts = service(HabitTexts)
  private readonly ratings = service(HabitDataService)
  private readonly history: HistoryCtrl
  /**
   * Field order matters here: the choices are read from habits, so that field has to be set above.
   */
  private readonly choices = overlayChoices(this.habits.getAccountHabits())
  /** Among the choices; -1 for none. */
  private chosen = plainStore.get(KEY) === 'false' ? -1 : 0

  constructor(history: HistoryCtrl) {
    super()
    this.history = history
  }

  healthFeatureEnabled() {
    return this.features.isAnyFeatureEnabled(FEATURE_FLAGS.TOOLS_HEALTH)
  }

  /** On to the next choice. */
  rotateHealthData() {
    plainStore.set(KEY, 'true')
    // Wraps round: with three choices, 2 goes to 0. From -1, where no bars show, it goes to 0, the
    // first choice.
    this.chosen = (this.chosen + 1) % this.choices.length
  }

  getActiveHabit() {
    const choice = this.choices[this.chosen]
    return choice && 'habitId' in choice ? this.habits.getAccountHabitById(choice.habitId) : undefined
  }

  /** As the member calls it; nothing when no bars show. */
  getActiveHealthType() {
    const habit = this.getActiveHabit()
    if (habit) return this.habitTexts.getHabitName(habit)
    // The index -1 finds nothing, so the result is undefined when neither a habit nor an activity
    // is chosen.
    const kind = potentialActivities[this.activeActivity ?? -1]
    return kind && t(`${kind.toUpperCase() as Uppercase<typeof kind>}_ACTIVITY`)
  }

  barOf(day: number): Bar | undefined {
    // No bar at all differs from the low empty bar, which stands for a day without a record while
    // bars are showing.
    if (this.chosen < 0) return undefined
    const date = dayString(day)
    // Compared with undefined because an activity is an index, and 0 is a valid one.
    return (this.activeActivity === undefined ? this.habitBar(date) : this.activityBar(date)) ?? EMPTY
  }

  private get activeActivity() {
    const choice = this.choices[this.chosen]
    return choice && 'activity' in choice ? choice.activity : undefined
  }

  private habitBar(date: string): Bar | undefined {
    const habit = this.getActiveHabit()
    // Reads the first entry of that day for the habit. A missing day, entry or habit value gives
    // undefined, which barOf turns into the empty bar.
    const entry = habit && this.ratings.getHabitData()[date]?.[habit.id]?.[0]
    const value = entry && this.habits.getHabitValueById(entry.habitValueId)
    if (!value) return undefined
    const isMet = this.habits.metGoal(habit, value.ordinate)
    const display = this.habitTexts.getHabitDisplayFromValue(habit, value)
    return {
      height: habitBarHeight(value.ordinate, habit.habitValues.length),
      look: isMet ? 'met' : 'missed',
      text: `${this.habitTexts.getHabitName(habit)}: ${display} (${t(isMet ? 'DAY_GOAL_MET' : 'DAY_GOAL_MISSED')})`,
    }
  }

  private activityBar(date: string): Bar | undefined {
    // A day without the activity, or with an empty list, has no count and falls back to the empty
    // bar. Activities have no goal to miss, so others look 'met'.
    const count = this.history.activityHistory[this.activeActivity!]?.[date]?.length
    if (!count) return undefined
    return { height: activityBarHeight(count), look: 'met', text: `${this.getActiveHealthType()}: ${count}` }
  }
}
