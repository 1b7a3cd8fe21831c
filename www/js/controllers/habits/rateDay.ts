import { SkillsService } from '../../clientservices/activities/skillsService.ts'
import { GeneralService } from '../../clientservices/core/generalService.ts'
import { tellFailure } from '../../clientservices/core/tellFailure.ts'
import { meetsGoal, type HabitAndValues } from '../../clientservices/habits/habit.ts'
import { HabitDataService } from '../../clientservices/habits/habitDataService.ts'
import { HabitRecorder } from '../../clientservices/habits/habitRecorder.ts'
import { HabitsService } from '../../clientservices/habits/habitsService.ts'
import { service } from '../../foundation/reactive.ts'
import { t } from '../../texts.ts'

/** Notes the step at which a slider was released: the day's first one is a new rating, the next ones change it. */
export async function rateDay(habit: HabitAndValues, date: Date, step: number) {
  const recorder = service(HabitRecorder)
  const skills = service(SkillsService)
  const entry = service(HabitDataService).getHabitDataByHabitId(date, habit.id)
  const isRated = entry && service(HabitsService).getHabitValueById(entry.habitValueId)
  if (isRated && entry.habitValueId === habit.habitValues[step]!.id) return
  const rest = [date, isRated && entry.habitDataNotes?.notes, meetsGoal(habit, step)] as const
  try {
    if (isRated) await recorder.updateHabitData(habit, entry, step, undefined, ...rest)
    else await recorder.recordHabitData(habit, step, undefined, ...rest)
    if (habit.id === skills.getSuggestedActivityId()) skills.unsetSuggestedActivityId()
  } catch (error) {
    // The day has its old value again.
    tellFailure(error, t('HABIT_ENTRY_ERROR'), (text) => service(GeneralService).showToast(text))
  }
}
