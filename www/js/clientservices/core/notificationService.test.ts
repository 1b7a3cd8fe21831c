import { beforeEach, expect, it, vi } from 'vitest'
import { on } from '../../foundation/events.ts'
import { service } from '../../foundation/reactive.ts'
import { reminders, type Reminder } from '../../platform/reminders.ts'
import { newPhone, startApp } from '../../testing/runningApp.ts'
import type { HabitAndValues } from '../habits/habit.ts'
import { HabitsService } from '../habits/habitsService.ts'
import { Environment } from './environmentService.ts'
import { NotificationService } from './notificationService.ts'

const held = new Map<number, Reminder>()

beforeEach(async () => {
  newPhone()
  held.clear()
  Object.assign(reminders, {
    schedule: async (reminder: Reminder) => !!held.set(reminder.id, reminder),
    all: async () => [...held.values()],
    cancel: async (id: number) => void held.delete(id),
  })
  await startApp()
})

const notifications = () => service(NotificationService)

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
  notifications().attachReminderActivatedListener((run) => run())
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
