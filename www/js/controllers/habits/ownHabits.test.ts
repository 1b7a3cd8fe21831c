import { beforeEach, expect, it, vi } from 'vitest'
import { catalogue } from '../../../../server/habits/catalogue.ts'
import { AnalyticsService } from '../../clientservices/core/analyticsService.ts'
import { HabitCatalogue } from '../../clientservices/habits/habitCatalogue.ts'
import { HabitsService } from '../../clientservices/habits/habitsService.ts'
import { RouterService } from '../../clientservices/shell/routerService.ts'
import { service } from '../../foundation/reactive.ts'
import { newPhone, signIn, startApp, switchNetwork } from '../../testing/runningApp.ts'
import { HabitsAddCtrl } from './habitsAddCtrl.ts'
import { HabitsCreateCtrl } from './habitsCreateCtrl.ts'

const [mood, sleep, exercise] = catalogue
const own = { ...exercise!, id: 900, name: 'Call mum', creatorId: 7 }

beforeEach(async () => {
  newPhone()
  await startApp()
  await switchNetwork(true)
  await signIn()
  service(HabitsService).setHabitContext({ habitValues: [mood!, sleep!, own] })
  service(HabitsService).setPotentialAccountHabits([exercise!])
  await service(RouterService).go('app.habits')
})
const state = () => service(RouterService).current!

it('changes a habit of the member’s own, also after another one was removed', async () => {
  service(HabitCatalogue).removeLocalHabit(sleep!.id)
  await service(RouterService).go('app.habits-create', { habitId: own.id })
  const screen = new HabitsCreateCtrl(state())
  screen.habit.habitValues[0]!.valueString = 'Not yet'
  expect(screen.habit.name).toBe('Call mum')
  expect(service(HabitsService).getAccountHabitById(own.id)?.habitValues).toEqual(own.habitValues)
})

it('adds a habit with the second tap when the first one has failed', async () => {
  const add = vi.spyOn(service(HabitCatalogue), 'addHabits').mockRejectedValueOnce(new Error('Slow'))
  const screen = new HabitsAddCtrl(state())
  await screen.addHabit(exercise!)
  await screen.addHabit(exercise!)
  expect(add.mock.calls).toEqual([[[exercise!.id]], [[exercise!.id]]])
})

it('tells the analytics which built-in habits are added, and no name that a member has typed', async () => {
  vi.spyOn(service(HabitCatalogue), 'addHabits').mockResolvedValue()
  const count = vi.spyOn(service(AnalyticsService), 'eventTrack')
  for (const habit of [exercise!, own]) await new HabitsAddCtrl(state()).addHabit(habit)
  expect(count.mock.calls.map(([, { label }]) => label)).toEqual([exercise!.name, undefined])
})
