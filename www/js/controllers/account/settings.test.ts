import { beforeEach, expect, it, vi } from 'vitest'
import english from '../../../i18n/en.json'
import { LocaleService } from '../../clientservices/account/localeService.ts'
import type { PreferenceKey } from '../../clientservices/account/preferenceKeys.ts'
import { PreferencesService } from '../../clientservices/account/preferencesService.ts'
import { forgetMember } from '../../clientservices/memberSession/forgetMember.ts'
import { broadcast } from '../../foundation/events.ts'
import { service } from '../../foundation/reactive.ts'
import { bgVideo } from '../../platform/bgVideo.ts'
import { dateTimePicker, type PickerOptions } from '../../platform/dateTimePicker.ts'
import { files } from '../../platform/files.ts'
import { newPhone, signIn, startApp, switchNetwork } from '../../testing/runningApp.ts'
import { setTexts } from '../../texts.ts'
import { AccountCtrl } from './accountCtrl.ts'
import { BackgroundsCtrl } from './backgroundsCtrl.ts'
import { NotificationCtrl } from './notificationCtrl.ts'

const state = { name: '', params: {}, data: {} }
const preference = (key: PreferenceKey) => service(PreferencesService).getUserPreference(key)

beforeEach(async () => {
  newPhone()
  setTexts(english)
  vi.stubGlobal('fetch', async () => Response.json({ url: 'film' }))
  Object.assign(files, { list: async () => [], address: async (path: string) => path })
  Object.assign(bgVideo, { setVideo: vi.fn() })
  await startApp()
  await switchNetwork(true)
})

it.each([
  { stored: {}, shown: ['random', undefined, true, true, false, '22', '8', true, true] },
  {
    stored: {
      notification_timing: '00:05',
      receive_community_notifications: 'TRUE',
      receive_replies: 'TRUE',
      notifications_dnd: 'FALSE',
      notifications_dnd_window: '23',
      receive_emails: 'TRUE',
      disable_streak: 'yes',
    },
    shown: ['custom', '12:05 AM', true, false, true, '23', undefined, true, false],
  },
  {
    stored: {
      notification_timing: '9:00',
      receive_community_notifications: 'no',
      receive_replies: '',
      notifications_dnd: 'false',
      notifications_dnd_window: 'false',
      receive_emails: '',
      disable_streak: '',
    },
    shown: ['custom', '9:00', false, true, false, '22', '8', true, true],
  },
])('reads each preference by its own rule: $stored', async ({ stored, shown }) => {
  await signIn(
    {},
    Object.entries(stored).map(([preference, value]) => ({ preference, value })),
  )
  const screen = new NotificationCtrl(state)
  const { community } = screen
  expect([
    screen.notificationChoice,
    screen.customNotificationText,
    community.communityNotification,
    community.receiveReplies,
    community.doNotDisturb,
    community.doNotDisturbStart,
    community.doNotDisturbEnd,
    screen.receivesEmails,
    screen.showsStreak,
  ]).toEqual(shown)
})

it('saves the time that the picker showed when it is closed, unless there was one or it has failed', async () => {
  await signIn({}, [{ preference: 'notification_timing', value: 'none' }])
  const screen = new NotificationCtrl(state)
  const pick = async (picked?: Date, hasFailed = false) => {
    const options = { pick: async ({ onFailure }: PickerOptions) => (hasFailed && onFailure?.(), picked) }
    Object.assign(dateTimePicker, options)
    await screen.selectCustomNotificationTiming()
    return preference('notification_timing')
  }
  expect(await pick(undefined, true)).toBe('none')
  expect(await pick()).toMatch(/^\d\d:\d\d$/)
  expect(await pick(new Date(2027, 0, 1, 7, 5))).toBe('07:05')
  expect(await pick()).toBe('07:05')
})

it('a film that arrives after its screen is gone is the background, but not that of the next member', async () => {
  let arrive = () => {}
  const download = () => new Promise<boolean>((resolve) => (arrive = () => resolve(true)))
  Object.assign(files, { download: vi.fn(download) })
  await signIn()
  const screen = new BackgroundsCtrl(state)
  const [waves, lake, , creek, , , , tropical] = screen.videos
  const first = screen.selectVideo(tropical!)
  await vi.waitUntil(() => vi.mocked(files.download).mock.calls.length === 1)
  screen.end()
  arrive()
  await first
  expect([preference('background_video'), preference('bg_audio_src')]).toEqual(['tropical', 'Ocean'])
  expect([screen.isActive(tropical!), screen.isActive(waves!)]).toEqual([true, false])

  // Another one was chosen while it was on its way.
  const late = screen.selectVideo(creek!)
  await vi.waitUntil(() => vi.mocked(files.download).mock.calls.length === 2)
  await screen.selectVideo(waves!)
  arrive()
  await late
  expect(preference('background_video')).toBe('waves')

  const second = screen.selectVideo(lake!)
  await vi.waitUntil(() => vi.mocked(files.download).mock.calls.length === 3)
  await forgetMember('all')
  await signIn({ id: 1002 })
  arrive()
  await second
  expect(preference('background_video')).toBeUndefined()
})

it('names the time zone in force, also when the table answers first for the later one', async () => {
  await signIn()
  const answers: (() => void)[] = []
  service(LocaleService).getTimeZoneDisplay = (id) =>
    new Promise((resolve) => answers.push(() => resolve(id)))
  const screen = new AccountCtrl(state)
  await service(PreferencesService).setUserPreference('preferred_timezone', 'Asia/Tokyo')
  broadcast('event:userContextInitialized', { creatingAccount: false })

  for (const answer of answers.reverse()) {
    answer()
    await new Promise((resolve) => setTimeout(resolve))
  }
  expect(screen.userTimeZone).toBe('Asia/Tokyo')
})
