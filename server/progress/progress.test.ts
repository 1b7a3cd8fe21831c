import { afterAll, beforeEach, expect, it, onTestFinished, vi } from 'vitest'
import { LocaleService } from '../../www/js/clientservices/account/localeService.ts'
import { HabitDataService } from '../../www/js/clientservices/habits/habitDataService.ts'
import { HabitRecorder } from '../../www/js/clientservices/habits/habitRecorder.ts'
import { HabitsService } from '../../www/js/clientservices/habits/habitsService.ts'
import { startOfDay } from '../../www/js/clientservices/progress/chartDays.ts'
import { OverlayService } from '../../www/js/clientservices/shell/overlayService.ts'
import { HistoryCtrl } from '../../www/js/controllers/progress/historyCtrl.ts'
import { MoodChartCtrl } from '../../www/js/controllers/progress/moodChartCtrl.ts'
import { SelectedDayCtrl } from '../../www/js/controllers/progress/selectedDayCtrl.ts'
import { service } from '../../www/js/foundation/reactive.ts'
import { switchNetwork } from '../../www/js/testing/runningApp.ts'
import { t } from '../../www/js/texts.ts'
import { run } from '../ground/database.ts'
import type { MadeMember } from '../testing/newMember.ts'
import { openApp } from '../testing/openApp.ts'
import { startTestServer } from '../testing/testServer.ts'

const server = await startTestServer()
afterAll(server.close)

const DAY = 24 * 60 * 60 * 1000
const MOOD = 1
let member: MadeMember
let history: HistoryCtrl
let chart: MoodChartCtrl
let day: SelectedDayCtrl

beforeEach(async () => {
  member = await server.newMember()
  run`UPDATE members SET createdAt = ${Date.now() - 100 * DAY} WHERE id = ${member.id}`
  for (const ago of [1, 40]) {
    run`INSERT INTO habitEntries (memberId, habitId, habitValueId, experiencedAt, recordedAt)
      VALUES (${member.id}, ${MOOD}, 102, ${Date.now() - ago * DAY}, 0)`
  }
  await openApp(server, member)
  history = new HistoryCtrl()
  chart = new MoodChartCtrl(history)
  day = new SelectedDayCtrl(history, chart)
})

const values = () => chart.moods.map(({ value }) => value)
const titles = () => day.activeDaysData?.map((item) => day.getActionTitle(item))
const isIdle = () => vi.waitUntil(() => !history.isLoading)

it('tells a day without entries from one that is not known, and fetches earlier ones on the way', async () => {
  expect(titles()).toBeUndefined()
  await history.loadActivityHistory()
  expect([titles(), values()]).toEqual([[], [5]])
  chart.step(-1)
  expect(titles()).toEqual(['Good'])

  await server.nextReply('/activity/history', member, { lost: 'request' })
  chart.step(-29)
  await isIdle()
  // The days that have not come are in sight, and there is a network again.
  chart.step(-10)
  expect(titles()).toBeUndefined()
  await isIdle()
  expect(titles()).toEqual(['Good'])
})

it('forgets a mood that was deleted on another phone, and none of a day that was not asked for', async () => {
  await history.loadActivityHistory()
  const yesterday = startOfDay(chart.today - 1)
  await history.loadActivityHistory(startOfDay(chart.today - 9), yesterday)
  expect(values()).toEqual([5])
  const { id } = service(HabitDataService).getHabitDataByHabitId(yesterday, MOOD)!
  await server.post('/habits/deleteHabitData', { habitDataId: id }, member.session)
  await history.loadActivityHistory()
  expect(values()).toEqual([])
})

it('goes by the clock of the phone, whatever zone the member has chosen', async () => {
  const evening = new Date(+startOfDay(chart.today) - 4 * 60 * 60 * 1000)
  run`UPDATE habitEntries SET experiencedAt = ${+evening}
    WHERE memberId = ${member.id} AND experiencedAt > ${Date.now() - 2 * DAY}`
  service(LocaleService).setupAccountTimezone('Asia/Tokyo')
  onTestFinished(() => service(LocaleService).setupAccountTimezone('America/New_York'))
  await history.loadActivityHistory()
  // For Tokyo, the evening belongs to the day with which this reply ends.
  await history.loadActivityHistory(startOfDay(chart.today - 9), startOfDay(chart.today))
  chart.step(-1)
  expect(day.activeDaysData!.map((item) => day.getActionTimeDisplay(item))).toEqual(['Yesterday at 8:00 PM'])
})

it('deletes offline a mood whose reply was lost, and says what an answered one waits for', async () => {
  await history.loadActivityHistory()
  const { popup } = service(OverlayService)
  const alerts = vi.spyOn(popup, 'alert').mockResolvedValue()
  vi.spyOn(popup, 'confirm').mockResolvedValue(true)
  const rate = () =>
    service(HabitRecorder).recordHabitData(service(HabitsService).getAccountHabitById(MOOD)!, 6)
  const kept = async () => (await server.contextOf(member.session)).habitContext.habitData
  const before = (await kept()).length
  await server.nextReply('/habits/multiRecord', member, { lost: 'reply' })
  await rate()
  await switchNetwork(false)
  await day.deleteItem(day.activeDaysData![0]!)
  expect([titles(), alerts.mock.calls]).toEqual([[], []])
  await switchNetwork(true)
  await vi.waitFor(async () => expect(await kept()).toHaveLength(before))

  await rate()
  await switchNetwork(false)
  await day.deleteItem(day.activeDaysData![0]!)
  expect(alerts.mock.calls).toMatchObject([[{ template: t('THOUGHTS_REMOVE_OFFLINE_PROMPT') }]])
  expect(titles()).toEqual(['Awful'])
})

it('shows a mood at once that was given offline, and the old one again when a change is refused', async () => {
  await history.loadActivityHistory()
  const habits = service(HabitsService)
  const recorder = service(HabitRecorder)
  const ratings = service(HabitDataService)
  const mood = habits.getAccountHabitById(MOOD)!
  await switchNetwork(false)
  await recorder.recordHabitData(mood, 6)
  expect([titles(), values()]).toEqual([['Awful'], [5, 1]])
  await recorder.deleteHabitData(ratings.getHabitDataByHabitId(Date.now(), MOOD)!)
  expect([titles(), values()]).toEqual([[], [5]])
  await switchNetwork(true)

  chart.step(-1)
  const [item] = day.activeDaysData!
  await server.nextReply('/habits/multiUpdate', member, { status: 400 })
  const change = recorder.updateHabitData(mood, item!.data as { id: number }, 0)
  expect([titles(), values()]).toEqual([['Great'], [7]])
  await expect(change).rejects.toThrow()
  expect([titles(), values()]).toEqual([['Good'], [5]])
})
