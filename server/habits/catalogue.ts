import type { HabitAndValues, HabitValue } from '../../www/js/clientservices/habits/habit.ts'

export const MOOD = 1

const moods = ['Great', 'Very Good', 'Good', 'Okay', 'Not Good', 'Bad', 'Awful']
const strains = ['Not At All', 'Slightly', 'Somewhat', 'Moderately', 'Extremely']
const flows = ['None', 'Spotting', 'Light', 'Medium', 'Heavy']
const hours = [0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12]
const minutes = [0, 5, 10, 15, 20, 30, 45, 60, 90, 120]
const cups = [0, 1, 2, 3, 4, 5, 6, 7, 8]

/** What everybody can track. The app translates the names and values. */
export const catalogue: HabitAndValues[] = [
  { ...named(MOOD, 'Mood', moods, (index) => 7 - index), goalOrdinal: 2, goalMinimized: true, frequency: 0 },
  { ...named(19, 'Stress', strains, (index) => index + 1), goalOrdinal: 1, goalMinimized: true },
  { ...counted(2, 'Sleep', hours, 'hours'), goalOrdinal: 7 },
  { ...counted(3, 'Exercise', minutes, 'minutes'), goalOrdinal: 5 },
  { ...counted(4, 'Eating', cups, 'healthy meals'), goalOrdinal: 3 },
  { ...counted(5, 'Water', cups, 'glasses'), goalOrdinal: 6 },
  { ...counted(6, 'Caffeine', cups, 'drinks'), goalOrdinal: 2, goalMinimized: true },
  { ...counted(7, 'Alcohol', cups, 'drinks'), goalOrdinal: 1, goalMinimized: true },
  { ...counted(8, 'Outdoors', minutes, 'minutes'), goalOrdinal: 5 },
  { ...counted(9, 'Family', minutes, 'minutes'), goalOrdinal: 5 },
  { ...counted(10, 'Friends', minutes, 'minutes'), goalOrdinal: 5 },
  { ...counted(13, 'Hobbies', minutes, 'minutes'), goalOrdinal: 5 },
  { ...counted(16, 'Meditation', minutes, 'minutes'), goalOrdinal: 2 },
  // Below zero, the app shows the name of the step and no number.
  { ...named(20, 'Menstruation', flows, (index) => index - 5), goalOrdinal: 4, goalMinimized: true },
]

function named(
  id: number,
  name: string,
  steps: string[],
  valueOf: (index: number) => number,
): HabitAndValues {
  const values = steps.map((valueString, index) => ({ valueString, valueInt: valueOf(index), display: '' }))
  return habit(id, name, 'text', values)
}

function counted(id: number, name: string, amounts: number[], display: string): HabitAndValues {
  const values = amounts.map((valueInt) => ({ valueString: '', valueInt, display }))
  return habit(id, name, 'integer', values)
}

function habit(
  id: number,
  name: string,
  valueType: 'integer' | 'text',
  values: Pick<HabitValue, 'valueString' | 'valueInt' | 'display'>[],
): HabitAndValues {
  return {
    id,
    name,
    creatorId: 1,
    ordinate: 0,
    goalOrdinal: 0,
    goalMinimized: false,
    frequency: 1,
    valueType,
    // Ids are unique over all habits.
    habitValues: values.map((value, ordinate) => ({
      id: id * 100 + ordinate,
      habitId: id,
      ordinate,
      ...value,
      active: true,
    })),
    habitSubValues: [],
  }
}
