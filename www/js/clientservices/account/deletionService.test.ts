import { beforeEach, expect, it, vi } from 'vitest'
import { SUPPORT_LINK } from '../../environments/publicPages.ts'
import { service } from '../../foundation/reactive.ts'
import { OverlayStack } from '../../overlays/overlayStack.ts'
import { reminders, type Reminder } from '../../platform/reminders.ts'
import { newPhone, signIn, startApp, switchNetwork } from '../../testing/runningApp.ts'
import { setTexts } from '../../texts.ts'
import { AuthHttp } from '../core/authHttp.ts'
import { NotificationService } from '../core/notificationService.ts'
import { signOut, followSignOuts } from '../memberSession/signOut.ts'
import { DeletionService } from './deletionService.ts'

const held = new Map<number, Reminder>()
const habit = { id: 7, name: 'Sleep', creatorId: 1 }

async function runApp() {
  await startApp()
  followSignOuts()
  await switchNetwork(true)
}

beforeEach(async () => {
  held.clear()
  Object.assign(reminders, {
    schedule: async (reminder: Reminder) => !!held.set(reminder.id, reminder),
    all: async () => [...held.values()],
    cancel: async (id: number) => void held.delete(id),
  })
  newPhone()
  await runApp()
  await signIn()
  await service(NotificationService).scheduleHabitReminder(habit, new Date(2030, 0, 5, 21, 45))
})

const answer = (status?: number) =>
  vi.stubGlobal('fetch', async () => {
    if (!status) throw new TypeError('The line broke')
    return new Response(null, { status })
  })

const deleteAccount = () =>
  service(DeletionService)
    .finishDelete('')
    .catch(() => {})

async function expire() {
  answer(401)
  await service(AuthHttp)
    .get('/goals/account')
    .catch(() => {})
}

it.each<[string, () => Promise<unknown>, boolean]>([
  ['the account is deleted', () => (answer(204), deleteAccount()), false],
  [
    'its deletion is not answered, and the session is over',
    () => (answer(), deleteAccount().then(expire)),
    false,
  ],
  [
    'so it is after a restart',
    async () => {
      answer()
      await deleteAccount()
      await runApp()
      await signIn()
      await expire()
    },
    false,
  ],
  [
    'the app ends before the phone has canceled them',
    async () => {
      const { all } = reminders
      reminders.all = () => new Promise(() => {})
      answer(204)
      await deleteAccount()
      reminders.all = all
      await runApp()
      await service(NotificationService).followSignOut()
    },
    false,
  ],
  [
    'the account has turned out to be there',
    async () => {
      answer()
      await deleteAccount()
      await service(NotificationService).keepDailyRemindersOf(1001)
      await expire()
    },
    true,
  ],
  [
    'the server refuses, and the session expires later',
    () => (answer(403), deleteAccount().then(expire)),
    true,
  ],
  ['the member signs out', () => (answer(204), signOut('account')), true],
])('asks about habits after the end of a session only for somebody: %s', async (_, end, isKept) => {
  await end()
  await new Promise((resolve) => setTimeout(resolve, 20))
  expect(held.size).toBe(Number(isKept))
})

it('names the support mailbox where the server refuses', async () => {
  setTexts({ CANNOT_DELETE_PHI: 'Please write to {email}.' })
  vi.stubGlobal('fetch', async () => Response.json({ details: 'CANNOT_DELETE_PHI' }, { status: 403 }))
  await deleteAccount()
  expect(service(OverlayStack).overlays.at(-1)!.view).toMatchObject({
    content: `Please write to ${SUPPORT_LINK}.`,
  })
})
