/*
 * Runs the app's own habit services against a test server, with the phone's health data replaced
 * by fixed spans. Before each test a new member opens the app and the functions of the health
 * object are put in place; a test may then swap one of them. Results are read back from the
 * server's context, from the app's habit data or from the calls of a mock. The clock is set before
 * the spans are made, since each of them is counted back from it.
 */
import { afterAll, beforeEach, expect, it, vi } from 'vitest'
import { HabitCatalogue } from '../../www/js/clientservices/habits/habitCatalogue.ts'
import { HabitDataService } from '../../www/js/clientservices/habits/habitDataService.ts'
import { HabitRecorder } from '../../www/js/clientservices/habits/habitRecorder.ts'
import { HabitsService } from '../../www/js/clientservices/habits/habitsService.ts'
import { HealthKitService } from '../../www/js/clientservices/habits/healthKitService.ts'
import { retrieveUserContext } from '../../www/js/clientservices/memberSession/retrieveUserContext.ts'
import { service } from '../../www/js/foundation/reactive.ts'
import { addDays, formatDate } from '../../www/js/helpers/dates.ts'
import { device } from '../../www/js/platform/device.ts'
import { health, type HealthSpan } from '../../www/js/platform/health.ts'
import type { MadeMember } from '../testing/newMember.ts'
import { openApp } from '../testing/openApp.ts'
import { startTestServer } from '../testing/testServer.ts'

// In a month without a change of the clocks: each night below is as long as the others.
vi.setSystemTime(new Date(2027, 0, 20, 15))
const server = await startTestServer()
afterAll(server.close)

/** That many days ago, at a time of the day. */
function at(daysAgo: number, hours: number, minutes = 0) {
  // Counts back in calendar days and then sets the local time. With the clock at 20 January, at(1,
  // 23) is 23:00 on the 19th.
  const time = addDays(new Date(), -daysAgo)
  time.setHours(hours, minutes, 0, 0)
  return time
}
/**
 * From 0 for today to 364. The order matters below, where find takes the first day that fits.
 */
const year = Array.from({ length: 365 }, (_, daysAgo) => daysAgo)
/** 7 hours and 59 minutes each night, of which a watch has noted one hour, too. */
const nights = year.flatMap((daysAgo) => [
  { start: at(daysAgo + 1, 23), end: at(daysAgo, 6, 59) },
  { start: at(daysAgo, 1), end: at(daysAgo, 2) },
])
/** The last one that counts, and the first that does not. */
const workouts = [
  { start: at(8, 23, 20), end: at(8, 23, 55), seconds: 2100 },
  { start: at(7, 0, 1), end: at(7, 0, 5), seconds: 240 },
  { start: at(7, 12), end: at(7, 13), seconds: 3000 },
]
/**
 * Gives a span that overlaps the period even in part, but not one that just touches it: a sleep
 * that ends exactly at the start of the period is left out.
 */
const within =
  <Span extends HealthSpan>(spans: Span[]) =>
  async (from: Date, to: Date) =>
    spans.filter(({ start, end }) => end > from && start < to)

let member: MadeMember
let habits: HabitsService
let recorder: HabitRecorder
let healthKit: HealthKitService

beforeEach(async () => {
  member = await server.newMember()
  await openApp(server, member)
  habits = service(HabitsService)
  recorder = service(HabitRecorder)
  healthKit = service(HealthKitService)
  // Set after the app has opened, and before a test starts the import. The spread keeps whatever
  // else the device has reported.
  device.info = { ...device.info!, platform: 'iOS', model: 'iPhone' }
  Object.assign(health, {
    requestAccess: async () => 'granted',
    sleep: within(nights),
    mindfulSessions: async () => [],
    workouts: within(workouts),
  })
})

it('fills the last days from a year of health data, once, and lowers nothing', async () => {
  const sleep = habits.getAccountHabitById(2)!
  // One rating above what the health data gives and one below it: the 9 of yesterday has to stay,
  // and the 3 of the day before has to rise to 7.
  await recorder.recordHabitData(sleep, 9, undefined, at(1, 10))
  await recorder.recordHabitData(sleep, 3, undefined, at(2, 10))
  await healthKit.initHealthKit()
  // Two at the same time, then another after them: neither an overlap nor a repeat may add an
  // entry.
  await Promise.all([healthKit.initHealthKit(), healthKit.initHealthKit()])
  await healthKit.initHealthKit()

  const { habitContext } = await server.contextOf(member.session)
  const entries = habitContext.habitData as { habitId: number; habitValueId: number; experiencedAt: number }[]
  const found = entries.map(({ habitId, habitValueId, experiencedAt }) => {
    // The latest midnight that is not after the entry, so an entry at 06:59 today gives 0.
    const daysAgo = year.find((day) => at(day, 0) <= new Date(experiencedAt))
    return `${habitId}: ${habitValueId} ${daysAgo}`
  })
  // The hour noted twice counts once: 23:00 to 06:59 gives value 207. The context reaches back 30
  // days, so nights older than these seven would show up here if they had been imported.
  const nightsFound = ['207 0', '209 1', '207 2', '207 3', '207 4', '207 5', '207 6'].map(
    (night) => `2: ${night}`,
  )
  expect(found.sort()).toEqual([...nightsFound, '3: 306 7'].sort())
})

it('keeps a meditation on its day when the next import comes from a zone to the east', async () => {
  await service(HabitCatalogue).addHabit(16)
  await retrieveUserContext()
  // Replaces the empty list from beforeEach, and has to come before the import that reads it.
  Object.assign(health, { mindfulSessions: within([{ start: at(1, 21), end: at(1, 21, 20) }]) })
  await healthKit.initHealthKit()
  const entry = await vi.waitUntil(() => service(HabitDataService).getHabitDataByHabitId(at(1, 21), 16))
  // 21:00 in New York is already 03:00 of the next day in Paris, so the entry needs an hour at
  // which both zones have the same date.
  const days = ['America/New_York', 'Europe/Paris'].map((zone) =>
    formatDate(entry.experiencedAt, 'YYYY-MM-DD', zone),
  )
  expect(days).toEqual(['2027-01-19', '2027-01-19'])
})

it('saves a finished exercise, unless it is absurdly long or the member has refused', async () => {
  const save = vi.fn(async () => true)
  Object.assign(health, { saveMindfulSession: save })
  await healthKit.saveMindfulMinutes(300)
  await healthKit.saveMindfulMinutes(2_419_200)
  Object.assign(health, { requestAccess: async () => 'denied' })
  // 301 and not 300 again, so that a call made in spite of the refusal could be told from the
  // first one.
  await healthKit.saveMindfulMinutes(301)
  expect(save.mock.calls).toEqual([[300]])
})
