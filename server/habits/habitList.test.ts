import { afterAll, afterEach, beforeEach, expect, it, vi } from 'vitest'
import type { HabitAndValues, HabitDraft } from '../../www/js/clientservices/habits/habit.ts'
import { HabitCatalogue } from '../../www/js/clientservices/habits/habitCatalogue.ts'
import { HabitDataService } from '../../www/js/clientservices/habits/habitDataService.ts'
import { HabitRecorder } from '../../www/js/clientservices/habits/habitRecorder.ts'
import { HabitsService } from '../../www/js/clientservices/habits/habitsService.ts'
import { HabitTexts } from '../../www/js/clientservices/habits/habitTexts.ts'
import { retrieveUserContext } from '../../www/js/clientservices/memberSession/retrieveUserContext.ts'
import { service } from '../../www/js/foundation/reactive.ts'
import type { MadeMember } from '../testing/newMember.ts'
import { openApp } from '../testing/openApp.ts'
import { startTestServer } from '../testing/testServer.ts'
import { dropLocalIds } from '../testing/withoutLocalIds.ts'

const server = await startTestServer()
afterAll(server.close)
afterEach(() => vi.unstubAllGlobals())

let member: MadeMember
let habits: HabitsService
let habitCatalogue: HabitCatalogue
let recorder: HabitRecorder
let ratings: HabitDataService
let habitTexts: HabitTexts

beforeEach(async () => {
  member = await server.newMember()
  await openApp(server, member)
  habits = service(HabitsService)
  habitCatalogue = service(HabitCatalogue)
  recorder = service(HabitRecorder)
  ratings = service(HabitDataService)
  habitTexts = service(HabitTexts)
})

const reading = (): HabitDraft => ({
  localId: crypto.randomUUID(),
  name: 'Reading',
  goalOrdinal: 1,
  goalMinimized: false,
  habitValues: [{ valueString: 'No' }, { valueString: 'A page' }],
})
const names = () => habits.getAccountHabits().map(({ name, ordinate }) => `${ordinate} ${name}`)
const valuesOf = ({ habitValues }: HabitAndValues) => habitValues.map(({ valueString }) => valueString)

it('adds, removes and sorts habits, and the server has the same list', async () => {
  await habitCatalogue.addHabits([19, 5])
  for (const id of [19, 5]) habitCatalogue.addLocalHabit(habits.getPotentialAccountHabitById(id)!)
  await habitCatalogue.removeHabit(2)
  habitCatalogue.removeLocalHabit(2)
  expect(names()).toEqual(['0 Mood', '1 Exercise', '2 Stress', '3 Water'])
  expect(habits.getPotentialAccountHabitById(5)).toBeUndefined()
  expect(habits.requiresHabitDataReload()).toBe(true)

  await server.nextReply('/account/context', member, { delay: 300 })
  const isRefreshed = retrieveUserContext()
  await new Promise((resolve) => setTimeout(resolve, 150))
  habitCatalogue.reorderHabits([5, 19, 3].map((id) => ({ id })))
  await isRefreshed
  expect(names()).toEqual(['0 Mood', '1 Water', '2 Stress', '3 Exercise'])
  await habitCatalogue.updateGoalOrdinal({ id: 5, goalOrdinal: 2 })
  await retrieveUserContext()
  expect(names()).toEqual(['0 Mood', '1 Water', '2 Stress', '3 Exercise'])
  expect(habits.getAccountHabitById(5)).toMatchObject({ goalOrdinal: 2 })
  expect(habits.getPotentialAccountHabitById(2)).toBeDefined()
})

it('makes a habit once, whatever gets lost on the way, and refuses only a second one of its name', async () => {
  const draft = reading()
  dropLocalIds()
  await server.nextReply('/habits/create', member, { lost: 'reply' })
  await server.nextReply('/habits/account/add', member, { status: 500 })
  await expect(habitCatalogue.createHabit(draft)).rejects.toThrow()
  expect(names()).toHaveLength(3)
  draft.habitValues.push({ valueString: 'A chapter' })
  const made = await habitCatalogue.createHabit(draft)
  expect(valuesOf(made)).toEqual(['No', 'A page', 'A chapter'])
  expect(names().at(-1)).toBe('3 Reading')
  expect(habits.getPotentialAccountHabitById(made.id)).toBeUndefined()

  await expect(habitCatalogue.createHabit({ ...reading(), name: 'reading' })).rejects.toMatchObject({
    data: { code: 1068 },
  })
})

it('makes a habit as it was changed after a try that got no answer, and never changes another one', async () => {
  dropLocalIds()
  const draft = reading()
  await server.nextReply('/habits/create', member, { lost: 'reply' })
  await server.nextReply('/account/context', member, { lost: 'request' })
  await expect(habitCatalogue.createHabit(draft)).rejects.toThrow()
  draft.habitValues.push({ valueString: 'A chapter' })
  const made = await habitCatalogue.createHabit(draft)
  expect(valuesOf(made)).toEqual(['No', 'A page', 'A chapter'])

  await habitCatalogue.removeHabit(made.id)
  habitCatalogue.removeLocalHabit(made.id)
  await server.nextReply('/habits/create', member, { lost: 'request' })
  await expect(habitCatalogue.createHabit(reading())).rejects.toThrow()
  await retrieveUserContext()
  expect(valuesOf(habits.getPotentialAccountHabitById(made.id)!)).toHaveLength(3)
})

it('changes a scale: what was rated keeps its value, and what was taken out is gone', async () => {
  const made = await habitCatalogue.createHabit(reading())
  await recorder.recordHabitData(made, 1)
  const [no, page] = made.habitValues
  const habitValues = [{ valueString: 'A chapter' }, { ...page!, valueString: 'Two pages' }]
  await habitCatalogue.editHabit({ ...made, habitValues, goalOrdinal: 2 })
  const [entry] = ratings.getHabitDataList(made, Date.now())!
  expect(habitTexts.getHabitDisplayFromData(entry!)).toBe('Two pages')
  expect(habits.getHabitValueById(no!.id)).toBeUndefined()
  await retrieveUserContext()
  const changed = habits.getAccountHabitById(made.id)!
  expect([valuesOf(changed), changed.goalOrdinal]).toEqual([['A chapter', 'Two pages'], 2])

  await habitCatalogue.removeHabit(made.id)
  habitCatalogue.removeLocalHabit(made.id)
  await habitCatalogue.deleteCustomHabit(made.id)
  await retrieveUserContext()
  expect(habits.getPotentialAccountHabitById(made.id)).toBeUndefined()
})

it('takes over every change of which only the reply gets lost', async () => {
  const made = await habitCatalogue.createHabit(reading())
  const changes: [call: string, change: () => Promise<unknown>][] = [
    ['account/addHabits', () => habitCatalogue.addHabits([5])],
    ['account/updateGoal', () => habitCatalogue.updateGoalOrdinal({ id: 3, goalOrdinal: 2 })],
    ['account/remove', () => habitCatalogue.removeHabit(2)],
    ['edit', () => habitCatalogue.editHabit({ ...made, name: 'Books' })],
    ['account/delete', () => habitCatalogue.deleteCustomHabit(made.id)],
  ]
  for (const [call, change] of changes) {
    await server.nextReply(`/habits/${call}`, member, { lost: 'reply' })
    await change()
  }
  const { habitContext } = await server.contextOf(member.session)
  expect(habitContext.habitValues).toMatchObject([{ id: 1 }, { id: 3, goalOrdinal: 2 }, { id: 5 }])
})

it('keeps a new goal and an edited habit when an older user context comes', async () => {
  const made = await habitCatalogue.createHabit(reading())
  const before = names()
  await server.nextReply('/account/context', member, { delay: 600 })
  const isRefreshed = retrieveUserContext()
  await new Promise((resolve) => setTimeout(resolve, 150))
  await habitCatalogue.updateGoalOrdinal({ id: 2, goalOrdinal: 3 })
  await habitCatalogue.editHabit({ ...made, habitValues: [{ valueString: 'Yes' }, { valueString: 'No' }] })
  await isRefreshed
  expect(habits.getAccountHabitById(2)!.goalOrdinal).toBe(3)
  expect(valuesOf(habits.getAccountHabitById(made.id)!)).toEqual(['Yes', 'No'])
  expect(names()).toEqual(before)
})

it('refuses the habits of others, and scales that are none', async () => {
  const { id, habitValues } = await habitCatalogue.createHabit(reading())
  const other = await server.newMember()
  const draft = { ...reading(), id }
  const attempts = [
    ['/habits/account/add', id],
    ['/habits/account/delete', id],
    ['/habits/edit', draft],
    ['/habits/account/delete', 5],
    ['/habits/account/remove', 1],
    ['/habits/account/updateGoal', { habitId: 5, goalOrdinal: 99 }],
    ['/habits/create', { ...draft, habitValues: [{ valueString: 'Only one' }] }],
    ['/habits/create', { ...draft, habitValues }],
  ] as const
  const replies = await Promise.all(attempts.map(([path, body]) => server.post(path, body, other.session)))
  expect(replies.map(({ status }) => status)).toEqual([404, 404, 404, 404, 400, 400, 400, 400])
})
