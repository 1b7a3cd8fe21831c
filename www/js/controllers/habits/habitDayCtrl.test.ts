import { beforeEach, expect, it, vi, type Mock } from 'vitest'
import { catalogue } from '../../../../server/habits/catalogue.ts'
import { HabitCatalogue } from '../../clientservices/habits/habitCatalogue.ts'
import { HabitDataService } from '../../clientservices/habits/habitDataService.ts'
import { HabitsService } from '../../clientservices/habits/habitsService.ts'
import { RouterService } from '../../clientservices/shell/routerService.ts'
import { broadcast } from '../../foundation/events.ts'
import { service } from '../../foundation/reactive.ts'
import { addDays } from '../../helpers/dates.ts'
import { newPhone, signIn, startApp, switchNetwork } from '../../testing/runningApp.ts'
import { HabitDayCtrl } from './habitDayCtrl.ts'

class DayCtrl extends HabitDayCtrl {}

let habits: HabitsService
let ratings: HabitDataService
let fetched: Mock<HabitDataService['findHabitData']>
const dayOf = (date: Date) => Math.round((+date - Date.now()) / (24 * 60 * 60 * 1000))

beforeEach(async () => {
  newPhone()
  await startApp()
  await signIn({ createdAtStr: addDays(new Date(), -9).toISOString() })
  habits = service(HabitsService)
  ratings = service(HabitDataService)
  habits.setHabitContext({ habitValues: catalogue.filter(({ id }) => [1, 2, 19].includes(id)) })
  fetched = vi.fn(async () => [])
  ratings.findHabitData = fetched
  await service(RouterService).go('app.habits')
})
const open = () => new DayCtrl(service(RouterService).current!)

it('goes back to the day of the account, and fetches a week before it is needed', async () => {
  const screen = open()
  fetched.mockRejectedValueOnce(new Error('Offline'))
  for (let steps = 0; steps < 12; steps++) {
    screen.previousDay()
    await vi.waitUntil(() => !screen['overlays'].loading.isShowing)
  }
  expect(dayOf(screen.date)).toBe(-9)
  // The first try has failed, and was made up for by the next step.
  expect(fetched.mock.calls.map((days) => days.map(dayOf))).toEqual([
    [-7, -1],
    [-8, -2],
    [-15, -9],
  ])
  expect(dayOf(open().date)).toBe(-9)
  for (let steps = 0; steps < 12; steps++) screen.nextDay()
  expect(screen.canGoForward()).toBe(false)
  expect(habits.getActiveDate()).toBeUndefined()
})

it('fetches the shown day again when a user context comes, which has the latest days only', async () => {
  const screen = open()
  screen.previousDay()
  await vi.waitUntil(() => !screen['overlays'].loading.isShowing)
  const entry = { id: 1, habitValueId: 205, experiencedAt: +screen.date, recordedAt: 0 }
  fetched.mockResolvedValue([entry])
  const isShown = () =>
    vi.waitFor(() => expect(screen.rows.find(({ habit }) => habit.id === 2)!.value).toBe(6))
  broadcast('event:userContextInitialized', { creatingAccount: false })
  await isShown()
  // It may also come while the screen is closed.
  habits.setHabitContext({ habitValues: habits.accountHabits })
  open()
  await isShown()
  // Or the network is gone when the screen opens.
  habits.setHabitContext({ habitValues: habits.accountHabits })
  await switchNetwork(false)
  open()
  await switchNetwork(true)
  await isShown()
})

it('shows the new day when the screen stays open over midnight, and leaves yesterday as it was', () => {
  vi.useFakeTimers({ toFake: ['Date', 'setInterval'], now: new Date().setHours(23, 59) })
  try {
    const screen = open()
    const sleep = () => screen.rows.find(({ habit }) => habit.id === 2)!.value
    ratings.addHabitData([{ id: 1, habitValueId: 205, experiencedAt: Date.now(), recordedAt: 0 }])
    expect(sleep()).toBe(6)
    vi.advanceTimersByTime(2 * 60_000)
    expect([screen.getDateString(), sleep()]).toEqual(['TODAY', 0])
    screen.previousDay()
    vi.advanceTimersByTime(2 * 60_000)
    expect([screen.getDateString(), sleep()]).toEqual(['YESTERDAY', 6])
  } finally {
    vi.useRealTimers()
  }
})

it('shows a goal that the server has refused where it was, and counts no stress for the heart', async () => {
  const screen = open()
  const sleep = () => screen.rows.find(({ habit }) => habit.id === 2)!
  const refusal = vi
    .spyOn(service(HabitCatalogue), 'updateGoalOrdinal')
    .mockRejectedValue(new Error('Refused'))
  expect(screen.heart).toBe(0)
  screen.editGoals()
  expect(screen.heart).toBe(100)
  screen.valueUpdated(sleep().habit, 5)
  screen.valueSet(sleep().habit)
  expect(sleep().value).toBe(5)
  await vi.waitFor(() => expect(sleep().value).toBe(8))
  expect(refusal).toHaveBeenCalledWith({ id: 2, goalOrdinal: 4 })
})
