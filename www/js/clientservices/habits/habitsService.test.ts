import { beforeEach, expect, it } from 'vitest'
import { catalogue } from '../../../../server/habits/catalogue.ts'
import { forgetServices, service } from '../../foundation/reactive.ts'
import { addDays } from '../../helpers/dates.ts'
import { plainStore } from '../../platform/plainStore.ts'
import { setTexts } from '../../texts.ts'
import { StorageService } from '../core/storageService.ts'
import { HabitDataService } from './habitDataService.ts'
import { HabitRecorder } from './habitRecorder.ts'
import { HabitsService } from './habitsService.ts'
import { HabitTexts } from './habitTexts.ts'

const builtIn = (name: string) => catalogue.find((habit) => habit.name === name)!
const at = (hour: number) => new Date().setHours(hour, 0, 0, 0)
const entry = (id: number, habitValueId: number, hour: number) => ({
  id,
  habitValueId,
  experiencedAt: at(hour),
  recordedAt: at(hour),
})
const own = { ...builtIn('Water'), id: 900, name: 'Call mum', creatorId: 7, ordinate: 5 }
own.habitValues = [{ ...own.habitValues[0]!, id: 90000, habitId: 900, valueString: 'A long one' }]

let habits: HabitsService
let ratings: HabitDataService
let habitTexts: HabitTexts
let recorder: HabitRecorder

beforeEach(() => {
  plainStore.clear()
  forgetServices()
  setTexts({ SLEEP: 'Schlaf', MOOD_Very_Good: 'Sehr gut', HABITS_VALUES_HOURS: 'Stunden', NO_DATA: 'Nichts' })
  habits = service(HabitsService)
  ratings = service(HabitDataService)
  habitTexts = service(HabitTexts)
  recorder = service(HabitRecorder)
  habits.setHabitContext({
    habitValues: [own, { ...builtIn('Sleep'), ordinate: 3 }, builtIn('Mood')],
    // The value of a habit that the member no longer tracks, and one entry twice.
    habitData: [entry(1, 101, 9), entry(2, 105, 8), entry(3, 208, 7), entry(4, 601, 7), entry(3, 208, 7)],
  })
})

it('sorts the habits and the entries of a user context', () => {
  expect(habits.getAccountHabits().map(({ name, ordinate }) => [name, ordinate])).toEqual([
    ['Mood', 0],
    ['Sleep', 1],
    ['Call mum', 2],
  ])
  expect(Object.values(ratings.getHabitData()).map((day) => Object.keys(day))).toEqual([['1', '2']])
  expect(ratings.getHabitDataList(builtIn('Sleep'), Date.now())).toHaveLength(1)
  expect(ratings.getTodaysLastMoodEntry()).toBe('Very Good')
})

it('names habits and their steps in the language of the app, and leaves own words as they are', () => {
  const [mood, sleep, mine] = habits.getAccountHabits()
  expect([sleep!, mine!].map((habit) => habitTexts.getHabitName(habit))).toEqual(['Schlaf', 'Call mum'])
  expect([
    habitTexts.getHabitDisplay(mood!, 1),
    habitTexts.getHabitDisplay(sleep!, 8),
    habitTexts.getHabitDisplay(mine!, 0),
    habitTexts.getHabitDisplayFromData(entry(9, 601, 9)),
  ]).toEqual(['Sehr gut', '8 Stunden', 'A long one', 'Nichts'])
  expect(habitTexts.getMoodClassFromData(entry(9, 101, 9))).toBe('VeryGood')
})

it('keeps the entries of the last year over a restart; older ones can be fetched again', async () => {
  await service(StorageService).initialize()
  const old = { ...entry(5, 101, 9), experiencedAt: addDays(new Date(), -400).getTime() }
  habits.setHabitContext({ habitValues: [builtIn('Mood')], habitData: [old, entry(1, 101, 9)] })
  expect(ratings.getAllMoodHabitData()).toHaveLength(2)
  // Each new rating stores them again.
  await recorder.recordHabitData(builtIn('Mood'), 1)
  await service(StorageService).getItemAsync('habitData')

  forgetServices()
  await service(StorageService).initialize()
  habits = service(HabitsService)
  ratings = service(HabitDataService)
  await Promise.all([habits, ratings].map((each) => each.initFromLocalStorage()))
  expect(ratings.getAllMoodHabitData().map(({ id }) => id)).toEqual([undefined, 1])
})
