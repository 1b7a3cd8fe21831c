/*
 * Checks how ratings made with a slider reach the server when replies are slow, refused or
 * impossible. Each test releases steps through rateDay, which shows a value in the app at once,
 * and then compares the app's data, its offline queue or the server's entries. nextReply prepares
 * the reply of a path beforehand, so it has to come before the release that it is meant for. In
 * these tests a value id is the habit's id times 100 plus the step: step 7 of habit 2 is 207.
 */
import { afterAll, beforeEach, expect, it, vi } from 'vitest'
import { HabitDataService } from '../../www/js/clientservices/habits/habitDataService.ts'
import { HabitRecorder } from '../../www/js/clientservices/habits/habitRecorder.ts'
import { HabitsService } from '../../www/js/clientservices/habits/habitsService.ts'
import { rateDay } from '../../www/js/controllers/habits/rateDay.ts'
import { service } from '../../www/js/foundation/reactive.ts'
import { addDays } from '../../www/js/helpers/dates.ts'
import { securely, switchNetwork } from '../../www/js/testing/runningApp.ts'
import type { MadeMember } from '../testing/newMember.ts'
import { openApp } from '../testing/openApp.ts'
import { startTestServer } from '../testing/testServer.ts'

const server = await startTestServer()
afterAll(server.close)

let member: MadeMember
let habits: HabitsService
let recorder: HabitRecorder
let habitData: HabitDataService
/**
 * Taken once, so that the ratings and the expected days of a test start from the same date.
 */
const today = new Date()

beforeEach(async () => {
  member = await server.newMember()
  await openApp(server, member)
  habits = service(HabitsService)
  recorder = service(HabitRecorder)
  habitData = service(HabitDataService)
})

/** As if a slider had been released. */
const release = (habitId: number, step: number, date = today) =>
  void rateDay(habits.getAccountHabitById(habitId)!, date, step)

/** Value ids and days, the oldest entry first. */
async function kept() {
  // Asks the server and not the app, so a value that is merely shown does not count as kept.
  const { habitContext } = await server.contextOf(member.session)
  return (habitContext.habitData as { id: number; habitValueId: number; experiencedAt: number }[])
    .sort((one, other) => one.id - other.id)
    .map(({ habitValueId, experiencedAt }) => [habitValueId, new Date(experiencedAt).toDateString()])
}

it('makes one entry of many releases, and one for the day before that was shown meanwhile', async () => {
  const yesterday = addDays(today, -1)
  // Holds the first request for 300 milliseconds, so that the later releases come while it is on
  // its way.
  await server.nextReply('/habits/multiRecord', member, { delay: 300 })
  release(2, 5)
  for (const step of [6, 4, 7]) release(2, step)
  release(3, 1, yesterday)
  // Checked with no wait in between: the app shows the last step before any reply has come.
  expect(habitData.getHabitDataByHabitId(today, 2)).toMatchObject({ habitValueId: 207 })
  const expected = [
    [207, today.toDateString()],
    [301, yesterday.toDateString()],
  ]
  await vi.waitFor(async () => expect(await kept()).toEqual(expected))
})

it('has all of them after the end of the app during a slow request', async () => {
  await server.nextReply('/habits/multiRecord', member, { delay: 1500 })
  for (const [habitId, step] of [
    [2, 5],
    [3, 1],
    [2, 6],
  ] as const)
    release(habitId, step)
  // Two and not three, because step 6 takes the place of step 5 for the same habit and day.
  // waitUntil gives up after one second by default, so the queue has to be stored before the
  // reply, which takes 1.5 seconds.
  await vi.waitUntil(() => JSON.parse(securely.get('offlineHabitData') ?? '[]').length === 2)
})

it('keeps a week that is rated offline, each day once', async () => {
  await switchNetwork(false)
  const days = [0, -1, -2, -3, -4, -5, -6].map((distance) => addDays(today, distance))
  // Two releases for each day, of which the second has to win: today gets 0 and then 1, which
  // leaves 201, and six days ago gets 6 and then 7, which leaves 207.
  for (const [index, day] of days.entries()) {
    release(2, index, day)
    release(2, index + 1, day)
  }
  // Seven waiting entries for fourteen releases. The network comes back after this, so the queue
  // is complete before it is sent.
  await vi.waitUntil(() => recorder.offlineHabitData.length === days.length)
  await switchNetwork(true)
  await vi.waitUntil(() => recorder.offlineHabitData.length === 0)
  const expected = days.map((day, index) => [201 + index, day.toDateString()])
  expect((await kept()).sort()).toEqual(expected.sort())
})

it('gives a refused value up: the day has what is stored', async () => {
  release(2, 5)
  // An id shows that the server has stored the first value. Without this wait the second release
  // might not go out as an update, and the prepared refusal would not meet it.
  await vi.waitUntil(() => habitData.getHabitDataByHabitId(today, 2)?.id !== undefined)
  await server.nextReply('/habits/multiUpdate', member, { status: 400 })
  release(2, 9)
  // Sees the new value before the return to the old one. Otherwise the next wait could end on the
  // 205 from before the release.
  await vi.waitUntil(() => habitData.getHabitDataByHabitId(today, 2)!.habitValueId === 209)
  await vi.waitUntil(() => habitData.getHabitDataByHabitId(today, 2)!.habitValueId === 205)
})

it('gives up a refused value that has followed one on its way: the day has the first, and stays one entry', async () => {
  await server.nextReply('/habits/multiRecord', member, { delay: 300 })
  await server.nextReply('/habits/offline', member, { status: 400 })
  await server.nextReply('/habits/multiUpdate', member, { status: 400 })
  release(2, 5)
  // Long enough for the first request to have left, and shorter than the 300 milliseconds that its
  // reply takes.
  await new Promise((resolve) => setTimeout(resolve, 100))
  release(2, 9)
  expect(habitData.getHabitDataByHabitId(today, 2)).toMatchObject({ habitValueId: 209 })
  await vi.waitUntil(() => habitData.getHabitDataByHabitId(today, 2)?.habitValueId !== 209)
  // A third rating shows that the app still knows the stored entry: it has to change that one, not
  // add another.
  release(2, 7)
  await vi.waitFor(async () => expect(await kept()).toEqual([[207, today.toDateString()]]))
})
