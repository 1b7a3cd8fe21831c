/*
 * Checks the list of a day's actions against a running app with a signed-in member. The setup
 * supplies habits and four ratings at fixed hours of today; the tests add activities and goal
 * steps, then compare classes in order, newest first.
 */
import { beforeEach, expect, it } from 'vitest'
import { service } from '../../foundation/reactive.ts'
import { newPhone, signIn, startApp } from '../../testing/runningApp.ts'
import type { SubGoal } from '../goals/goal.ts'
import { GoalsService } from '../goals/goalsService.ts'
import type { HabitAndValues, HabitDataEntry } from '../habits/habit.ts'
import { HabitsService } from '../habits/habitsService.ts'
import { ActivityService } from './activityService.ts'
import { SkillsService } from './skillsService.ts'

/**
 * Milliseconds of a full hour today, in local time.
 */
const at = (hour: number) => new Date().setHours(hour, 0, 0, 0)

function habit(id: number, name: string, values: string[]): HabitAndValues {
  const habitValues = values.map((valueString, ordinate) => ({
    ...{ id: id * 100 + ordinate, habitId: id, ordinate, valueString, display: '', active: true },
    valueInt: id === 1 ? values.length - ordinate : ordinate + 1,
  }))
  const rest = {
    creatorId: 1,
    ordinate: id,
    goalOrdinal: 0,
    goalMinimized: false,
    frequency: 1,
    valueType: '',
  }
  return { id, name, habitValues, ...rest }
}

function rating(habitId: number, hour: number): HabitDataEntry {
  // Points at the habit's first value, so every rating of habit 1 is a Very Good.
  return { id: hour, habitId, habitValueId: habitId * 100, experiencedAt: at(hour), recordedAt: at(hour) }
}

beforeEach(async () => {
  newPhone()
  await startApp()
  await signIn()
  service(HabitsService).setHabitContext({
    habitValues: [
      habit(1, 'Mood', ['Very Good', 'Bad']),
      habit(2, 'Sleep', ['8']),
      habit(19, 'Stress', ['Not At All']),
    ],
    habitData: [rating(1, 9), rating(1, 7), rating(2, 8), rating(19, 11)],
  })
})

const skills = () => service(SkillsService)
/**
 * Shortens each action to its class and, where there is one, its subclass, joined by a comma.
 */
const list = (actions = skills().getTodaysActions()) =>
  actions.map(({ actionClass, skillSubClass }) => [actionClass, skillSubClass].filter(Boolean).join())

it('lists what was done today, the newest first', () => {
  const now = new Date(at(10)).toISOString()
  service(ActivityService).setActivityContext({
    dailyActivities: {
      COMPLETED_JOURNAL: [{ recordedAt: now }],
      COMPLETED_EXPERIMENT: [{ recordedAt: now }],
      COMPLETED_RETHINK: [{ recordedAt: new Date(at(10) - 86_400_000).toISOString() }],
    },
  })
  const step = { goalId: 1, day: '', difficulty: 1, createdAt: at(6) }
  const steps: SubGoal[] = [
    { ...step, title: 'Open' },
    { ...step, title: 'Done', achievedRecordedAt: at(12) },
  ]
  service(GoalsService).setGoalContext({ accountGoals: [], accountSubGoals: { today: steps } })

  skills().recreateTodaysActions()
  // The order follows the hours 12, 11, 10, 9, 8, 7 and 6. The open step counts from its creation
  // at 6, the done one from 12. COMPLETED_EXPERIMENT adds no entry of its own, and yesterday's
  // COMPLETED_RETHINK is left out.
  expect(list()).toEqual([
    ...['goals', 'stress,NotAtAll', 'journal', 'mood,VeryGood', 'health,sleep', 'mood,VeryGood', 'goals'],
  ])
  // Moods were rated at 7 and at 9; the later one must be found.
  expect(Number(skills().getLastMoodRatingObj()?.actionTimestamp)).toBe(at(9))
})

it('makes the same list of another day, without what nobody knows any more', () => {
  const past = (activityName: string, hour: number) => ({ uniqueId: hour, activityName, date: at(hour) })
  const activities = [
    past('COMPLETED_EXPERIMENT', 3),
    past('COLLECTION_VIEWED', 4),
    past('COMPLETED_MODULE', 5),
  ]
  const actions = skills().createActionsWithData([rating(1, 6), rating(7, 8)], activities)
  // Habit 7 is not among the habits of the setup, so its rating at 8 disappears. The rest follows
  // from 6 down to 3, and here COMPLETED_EXPERIMENT does appear, as goals.
  expect(list(actions)).toEqual(['mood,VeryGood', 'journey', 'collection', 'goals'])
})
