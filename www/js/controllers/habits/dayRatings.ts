import { SkillsService } from '../../clientservices/activities/skillsService.ts'
import { GeneralService } from '../../clientservices/core/generalService.ts'
import { meetsGoal, type HabitAndValues, type HabitPostData } from '../../clientservices/habits/habit.ts'
import { HabitDataService } from '../../clientservices/habits/habitDataService.ts'
import { HabitRecorder } from '../../clientservices/habits/habitRecorder.ts'
import { HabitsService } from '../../clientservices/habits/habitsService.ts'
import { Reactive, service } from '../../foundation/reactive.ts'
import { t } from '../../texts.ts'

interface Release {
  habit: HabitAndValues
  /** The day that it is for, also when the screen shows another one by now. */
  date: Date
  /** Of the habit's scale. */
  step: number
}

/**
 * Takes the values that sliders are released at. One request at a time: what is released meanwhile follows in the
 * next one, and of several values for a habit and day only the last counts. It goes on when the screen has gone.
 */
export class DayRatings extends Reactive {
  private readonly general = service(GeneralService)
  private readonly habits = service(HabitsService)
  private readonly recorder = service(HabitRecorder)
  private readonly ratings = service(HabitDataService)
  private readonly skills = service(SkillsService)
  private waiting: Record<string, Release> = {}
  private isPosting = false

  /** A value that has not been sent yet. */
  stepOf(habitId: number, date: Date) {
    return this.waiting[this.keyOf(habitId, date)]?.step
  }

  add(release: Release) {
    this.waiting[this.keyOf(release.habit.id, release.date)] = release
    void this.post()
  }

  private async post() {
    if (this.isPosting) return
    this.isPosting = true
    for (let next = this.takeNext(); next.length > 0; next = this.takeNext()) {
      try {
        await this.send(next)
        const suggested = this.skills.getSuggestedActivityId()
        if (next.some(({ habit }) => habit.id === suggested)) this.skills.unsetSuggestedActivityId()
      } catch {
        // The day has its old values again.
        this.general.showToast(t('HABIT_ENTRY_ERROR'))
      }
    }
    this.isPosting = false
  }

  /** Days without an entry come first: what is released for them meanwhile changes the new one. */
  private takeNext() {
    const all = Object.values(this.waiting).sort((one, other) => one.habit.id - other.habit.id)
    const added = all.filter((release) => !this.entryFor(release))
    const next = added.length > 0 ? added : all
    for (const { habit, date } of next) delete this.waiting[this.keyOf(habit.id, date)]
    return next
  }

  private async send(releases: Release[]) {
    const added: HabitPostData[] = []
    const changes: HabitPostData[] = []
    for (const release of releases) {
      const { habit, date, step } = release
      const entry = this.entryFor(release)
      const isMet = meetsGoal(habit, step)
      if (!entry)
        this.recorder.buildMultiHabitDataArray(added, habit, step, date, undefined, undefined, isMet)
      else if (entry.habitValueId !== habit.habitValues[step]!.id) {
        const rest = [date, undefined, entry.habitDataNotes?.notes, isMet] as const
        this.recorder.buildMultiHabitDataUpdateArray(changes, habit, entry, step, ...rest)
      }
    }
    if (added.length > 0) await this.recorder.recordMultiHabitData(added)
    if (changes.length > 0) await this.recorder.updateMultiHabitData(changes)
  }

  private entryFor({ habit, date }: Release) {
    const entry = this.ratings.getHabitDataByHabitId(date, habit.id)
    return entry && this.habits.getHabitValueById(entry.habitValueId) && entry
  }

  private keyOf(habitId: number, date: Date) {
    return `${this.general.getDayString(date)} ${habitId}`
  }
}
