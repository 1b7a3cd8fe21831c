import { service } from '../../foundation/reactive.ts'
import { t } from '../../texts.ts'
import { GoalsService } from '../goals/goalsService.ts'
import { MOOD_HABIT_ID, STRESS_HABIT_ID, type HabitAndValues, type HabitDataEntry } from '../habits/habit.ts'
import { HabitDataService } from '../habits/habitDataService.ts'
import { HabitsService } from '../habits/habitsService.ts'
import { HabitTexts } from '../habits/habitTexts.ts'
import type { ActivityDefinition, ActivityRecord, PastActivity } from './activity.ts'
import { ActivityCatalogue } from './activityCatalogue.ts'
import { ActivityService } from './activityService.ts'
import type { DayAction } from './dayAction.ts'

/** Everything of today: ratings, steps of goals and activities, newest first. */
export function todaysActions(): DayAction[] {
  const habits = service(HabitsService)
  const habitData = service(HabitDataService)
  const activities = service(ActivityService)
  const ratings = habits
    .getAccountHabits()
    .flatMap((habit) =>
      (habitData.getHabitDataList(habit, Date.now()) ?? []).map((entry) => ofRating(habit, entry)),
    )
  const steps = service(GoalsService)
    .getTodaysAchievedGoals()
    // One that is still open comes last.
    .map(({ title, achievedRecordedAt }) => ofGoal(title, achievedRecordedAt ?? 0))
  const done = skills().flatMap((skill) =>
    (activities.getActivities(skill.name) ?? []).map((record) => ofSkill(skill, record, record.recordedAt)),
  )
  return newestFirst([...ratings, ...steps, ...done])
}

/** The same from the history of one day. What the member no longer tracks is left out. */
export function pastActions(entries: HabitDataEntry[], past: PastActivity[]): DayAction[] {
  const habits = service(HabitsService)
  const ratings = entries.flatMap((entry) => {
    const value = habits.getHabitValueById(entry.habitValueId)
    const habit = value && habits.getAccountHabitById(value.habitId)
    return habit ? ofRating(habit, entry) : []
  })
  const known = skills()
  const done = past.flatMap((record) => {
    if (record.activityName === 'COMPLETED_EXPERIMENT')
      return { ...ofGoal(t('COMPLETED_GOAL'), record.date), data: record }
    // What was done in collections has several names there.
    const skill = known.find(({ name, relatedActivities = [] }) =>
      [name, ...relatedActivities].includes(record.activityName),
    )
    return skill ? ofSkill(skill, record, record.date) : []
  })
  return newestFirst([...ratings, ...done])
}

const skills = () =>
  Object.values(service(ActivityCatalogue).activities).filter((entry) => entry.isSkillActivity)

function ofRating(habit: HabitAndValues, entry: HabitDataEntry): DayAction {
  const habits = service(HabitsService)
  const habitTexts = service(HabitTexts)
  const name = habit.name.toLowerCase()
  const action = { actionTimestamp: new Date(entry.experiencedAt), data: entry }
  const isMood = habit.id === MOOD_HABIT_ID
  if (!isMood && habit.id !== STRESS_HABIT_ID)
    return {
      ...action,
      actionClass: 'health',
      skillSubClass: name,
      actionTitle: habitTexts.getHabitName(habit),
    }
  const value = habits.getHabitValueById(entry.habitValueId)
  return {
    ...action,
    actionClass: name,
    skillSubClass: isMood ? habitTexts.getMoodClass(value) : habitTexts.getStressClass(value),
    actionTitle: habitTexts.getHabitDisplayById(habit, entry.habitValueId),
  }
}

function ofGoal(actionTitle: string, time: number | string): DayAction {
  return { actionClass: 'goals', actionTitle, actionTimestamp: new Date(time) }
}

function ofSkill(
  { actionClass = '', actionTitle }: ActivityDefinition,
  data: ActivityRecord | PastActivity,
  time: number | string,
): DayAction {
  return { actionClass, actionTitle, actionTimestamp: new Date(time), data }
}

function newestFirst(actions: DayAction[]) {
  return actions.sort((one, other) => Number(other.actionTimestamp) - Number(one.actionTimestamp))
}
