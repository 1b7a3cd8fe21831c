import { beforeEach, expect, it, vi } from 'vitest'
import { on } from '../../foundation/events.ts'
import { service } from '../../foundation/reactive.ts'
import { device } from '../../platform/device.ts'
import { plainStore } from '../../platform/plainStore.ts'
import { pushes, type PushListener } from '../../platform/pushes.ts'
import { reminders, type Reminder } from '../../platform/reminders.ts'
import { newPhone, signIn, startApp, switchNetwork } from '../../testing/runningApp.ts'
import type { HabitAndValues } from '../habits/habit.ts'
import { HabitsService } from '../habits/habitsService.ts'
import { LinksService } from '../shell/linksService.ts'
import { Environment } from './environmentService.ts'
import { GeneralService } from './generalService.ts'
import { NotificationService } from './notificationService.ts'

const held = new Map<number, Reminder>()
let phone: PushListener
let tokens = 0
/** What the server was sent, and what it answers. */
let sent: string[]
let status: number

beforeEach(async () => {
  newPhone()
  held.clear()
  tokens = 0
  sent = []
  status = 204
  device.info = { platform: 'android', model: '', version: '16', uuid: '', capacitor: '' }
  Object.assign(reminders, {
    schedule: async (reminder: Reminder) => !!held.set(reminder.id, reminder),
    all: async () => [...held.values()],
    cancel: async (id: number) => void held.delete(id),
  })
  Object.assign(pushes, {
    listen: (listener: PushListener) => (phone = listener),
    register: async () => {
      setTimeout(() => phone.registered(`token ${++tokens}`))
      return true
    },
    unregister: async () => {},
  })
  vi.stubGlobal('fetch', async (address: string, { body }: RequestInit) => {
    if (address.endsWith('/gcmToken')) sent.push(String(body))
    return new Response(null, { status })
  })
  await startApp()
  await switchNetwork(true)
})

const notifications = () => service(NotificationService)
const settled = () => new Promise((resolve) => setTimeout(resolve, 50))

it('tells the server once where pushes go, also when the phone had its token before the sign-in', async () => {
  expect(await notifications().registerNotifications()).toBe(true)
  await settled()
  expect(sent).toEqual([])
  await signIn()
  await notifications().registerDevice()
  await notifications().registerNotifications()
  await settled()
  expect(sent).toEqual(['token 1'])
})

it('asks for another token when the server refuses one, but not without end', async () => {
  await signIn()
  status = 409
  await notifications().registerNotifications()
  await settled()
  await settled()
  expect(sent).toEqual(['token 1', 'token 2', 'token 3', 'token 4'])
})

it.each([
  [{ url: '/relax', event: 'webResume' }, { externalLoadURL: '/relax' }],
  [
    { function: 'goToCommunityById', functionParams: '711' },
    { externalCallFunction: 'goToCommunityById', externalCallFunctionParams: '711' },
  ],
  [{ event: 'a', eventData: '{"b":1,"id":"c"}' }, { externalLoadAction: '{"b":1,"id":"a"}' }],
  [{ event: 'a', eventData: 'no record' }, { externalLoadAction: '{"id":"a"}' }],
  [
    { JourneyModuleId: '12', JourneyModuleName: 'Sleep' },
    {
      externalLoadAction:
        '{"id":"showGroupSessionSignupModal","journeyModuleId":12,"journeyModuleName":"Sleep"}',
    },
  ],
  [{ refresh: 'true' }, {}],
])('a tapped push with %j leaves %j for the app to follow', (extras, parked) => {
  notifications().listenForPushes()
  phone.tapped({ extras })
  const keys = plainStore.keys().filter((key) => key.startsWith('external'))
  expect(Object.fromEntries(keys.map((key) => [key, plainStore.get(key)]))).toEqual(parked)
})

it('a push that arrives while the app is in use only tells', () => {
  const toast = vi.spyOn(service(GeneralService), 'showToast').mockReturnValue()
  const refresh = vi.fn()
  on('event:userContextRefreshRequest', refresh)
  notifications().listenForPushes()
  phone.arrived({ extras: { text: 'Ana has written', url: '/relax', refresh: 'true' } })
  expect(toast).toHaveBeenCalledWith('RECEIVED: Ana has written')
  expect(refresh).toHaveBeenCalledOnce()
  expect(plainStore.get('externalLoadURL')).toBeUndefined()
})

it('keeps the reminders of every kind under ids of their own', async () => {
  const at = new Date(2030, 0, 5, 21, 45, 30)
  const habit = (id: number) => ({ id, name: 'Sleep', creatorId: 1 })
  await notifications().scheduleRelaxReminder(at)
  for (const id of [7, 1000, 9000]) await notifications().scheduleHabitReminder(habit(id), at)
  expect([...held.keys()]).toEqual([2000, 1007, -2000, 10_000])
  expect(held.get(1007)!.trigger).toEqual({ every: { hour: 21, minute: 45 } })
  await notifications().cancelHabitReminder(habit(1000))
  expect(await notifications().queryForRelaxReminder()).toBeDefined()

  const schedule = (id: number) => notifications().scheduleReminder({ id, text: '', trigger: { at } })
  expect(await notifications().getEmptyCalmingReminderId()).toBe(6000)
  for (let id = 6000; id < 7000; id++) if (id !== 6002) await schedule(id)
  expect(await notifications().getEmptyCalmingReminderId()).toBe(6002)
  await schedule(6002)
  await expect(notifications().getEmptyCalmingReminderId()).rejects.toThrow('out or range')
  expect(await notifications().getEmptySleepRoutineReminderId()).toBe(7000)
})

it('keeps the daily reminders for the member who has set them, while the habit lasts', async () => {
  const at = new Date(2030, 0, 5, 21, 45)
  service(HabitsService).accountHabits = [{ id: 7 } as HabitAndValues]
  await notifications().keepDailyRemindersOf(1)
  await notifications().scheduleHabitReminder({ id: 7, name: 'Sleep', creatorId: 1 }, at)
  await notifications().scheduleHabitReminder({ id: 8, name: 'Removed elsewhere', creatorId: 1 }, at)
  await notifications().scheduleReminder({ id: 6000, text: '', trigger: { at } })
  await notifications().keepDailyRemindersOf(1)
  expect([...held.keys()]).toEqual([1007, 6000])
  await notifications().keepDailyRemindersOf(2)
  expect([...held.keys()]).toEqual([6000])
})

it('tells who has opened the app by a reminder', () => {
  const tapped = vi.fn()
  on('event:reminderActivated', tapped)
  let tap!: (reminder: Reminder) => void
  Object.assign(reminders, { onTap: (listener: typeof tap) => (tap = listener) })
  service(LinksService).whenOpen = (run) => run()
  notifications().attachReminderActivatedListener()
  const notification: Reminder = {
    id: 6000,
    text: 'Breathe',
    trigger: { every: { hour: 21, minute: 0 } },
    data: { type: 'CALMING_REMINDER' },
  }
  tap(notification)
  expect(tapped).toHaveBeenCalledWith({ type: 'CALMING_REMINDER', notification })
})

it('invites back to onboarding after one and four days, and anew once that has passed', async () => {
  const times = () => [3000, 4000].map((id) => (held.get(id)?.trigger as { at: Date } | undefined)?.at)
  const inDays = (days: number) => new Date(2030, 2, 30 + days, 18)
  // While the app is developed, minutes stand for days.
  service(Environment).isDevelopment = () => false
  vi.useFakeTimers({ now: inDays(0), toFake: ['Date'] })
  await notifications().setOnboardingReminders()
  expect(times()).toEqual([inDays(1), inDays(4)])
  vi.setSystemTime(new Date(2030, 2, 30, 20))
  await notifications().setOnboardingReminders()
  expect(times()).toEqual([inDays(1), inDays(4)])
  vi.setSystemTime(inDays(2))
  await notifications().setOnboardingReminders()
  expect(times()).toEqual([inDays(3), inDays(6)])
  await notifications().cancelOnboardingReminders()
  expect(held.size).toBe(0)
  vi.useRealTimers()
})
