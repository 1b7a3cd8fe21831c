// @vitest-environment jsdom
import type { LocalNotificationSchema } from '@capacitor/local-notifications'
import { beforeEach, expect, it, vi } from 'vitest'
import type { Reminder } from './reminders.ts'

/**
 * Plays the phone, which outlives each run of the app. It is hoisted because the mock factories
 * below are lifted above the imports and need it by then.
 */
const phone = vi.hoisted(() => ({
  platform: 'android',
  held: new Map<number, LocalNotificationSchema>(),
  /** Still in the list of notifications. */
  shown: new Set<number>(),
  tap: undefined as unknown as (tap: { actionId: string; notification: LocalNotificationSchema }) => void,
}))
vi.mock('@capacitor/core', () => ({
  Capacitor: { isNativePlatform: () => true, getPlatform: () => phone.platform },
}))
vi.mock('@capacitor/local-notifications', () => ({
  LocalNotifications: {
    checkPermissions: async () => ({ display: 'granted' }),
    checkExactNotificationSetting: async () => ({ exact_alarm: 'denied' }),
    getAll: async ({ state }: { state?: string } = {}) => ({
      notifications: [...phone.held.values()].filter(({ id }) => !state || phone.shown.has(id)),
    }),
    async schedule({ notifications }: { notifications: LocalNotificationSchema[] }) {
      // Setting a reminder anew puts another object under the same id, so the tests compare
      // identity to see whether it happened.
      for (const notification of notifications) phone.held.set(notification.id, notification)
    },
    addListener: async (_event: string, listener: typeof phone.tap) => (phone.tap = listener),
  },
}))
vi.mock('./notificationPermission.ts', () => ({ mayNotify: async () => true }))

const evening: Reminder = { id: 1, text: 'Ready for the night?', trigger: { every: { hour: 21, minute: 0 } } }

/** The app starts and, where the phone tells of one, hears of a tap. Answers whether that was followed. */
async function start(tapped?: LocalNotificationSchema) {
  // A fresh import stands for a new run: what the modules held in memory is gone, while
  // localStorage and the phone's reminders stay.
  vi.resetModules()
  const { reminders } = await import('./reminders.ts')
  const followed = vi.fn()
  reminders.onTap(followed)
  if (tapped) phone.tap({ actionId: 'tap', notification: tapped })
  return { reminders, isFollowed: followed.mock.calls.length > 0 }
}

beforeEach(async () => {
  phone.platform = 'android'
  phone.shown.clear()
  localStorage.clear()
  // Only the date is faked; timers and promises go on as usual. The reminder is set at noon, nine
  // hours before it first rings.
  vi.useFakeTimers({ now: new Date('2030-05-01T12:00'), toFake: ['Date'] })
  await (await start()).reminders.schedule(evening)
})

// The limits are one hour of lateness and one day since setting. At 23:00 the last ring was two
// hours ago, so it is set anew; at 21:10, ten minutes may be mere delay. In the last row, 21:00 on
// 2 May is 33 hours after setting, so what shows counts as the day before's.
it.each([
  ['that has rung and been wiped away', '02T23:00', false, true],
  ['that may still ring', '02T21:10', false, false],
  ['that rang a moment ago and still shows', '01T21:10', true, true],
  ['that has shown since last night', '02T08:00', true, true],
  ['that has shown since last night, but not while it may ring again', '02T21:10', true, false],
])('on Android, a return to the app sets a daily reminder anew %s', async (_, time, isShown, isSet) => {
  const before = phone.held.get(1)
  vi.setSystemTime(`2030-05-${time}`)
  if (isShown) phone.shown.add(1)
  await (await start()).reminders.renew()
  expect(phone.held.get(1) !== before).toBe(isSet)
})

it('on Android, a tapped reminder is set anew at once, and its tap never comes back', async () => {
  vi.setSystemTime('2030-05-01T21:10')
  const first = phone.held.get(1)!
  expect((await start(first)).isFollowed).toBe(true)
  // The renewal runs on after the listener was called, so it has to be waited for.
  await vi.waitFor(() => expect(phone.held.get(1)).not.toBe(first))
  vi.setSystemTime('2030-05-03T10:00')
  // The old notification carries the old time of setting and counts as repeated; the renewed one
  // has a new time, so its tap is followed.
  expect((await start(first)).isFollowed).toBe(false)
  expect((await start(phone.held.get(1))).isFollowed).toBe(true)
})

it('on an iPhone, which never sets it anew, the tap of each day counts', async () => {
  phone.platform = 'ios'
  const held = phone.held.get(1)!
  expect((await start(held)).isFollowed).toBe(true)
  vi.setSystemTime('2030-05-02T21:10')
  expect((await start(held)).isFollowed).toBe(true)
  // The same object with the same time of setting is tapped on both days, so a check for repeats
  // would swallow the second tap.
  expect(phone.held.get(1)).toBe(held)
})
