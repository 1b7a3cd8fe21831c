import { beforeEach, expect, it, vi } from 'vitest'
import { catalogue } from '../../../../server/habits/catalogue.ts'
import { service } from '../../foundation/reactive.ts'
import { newPhone, signIn, startApp } from '../../testing/runningApp.ts'
import { ConsentService } from '../account/consentService.ts'
import { UserNotificationService } from '../account/userNotificationService.ts'
import { HabitCatalogue } from '../habits/habitCatalogue.ts'
import { HabitsService } from '../habits/habitsService.ts'
import { FeedService } from '../home/feedService.ts'
import { OverlayService } from '../shell/overlayService.ts'
import { SleepRoutineService } from '../sleepRoutine/sleepRoutineService.ts'
import { initializeUserContext } from './initializeUserContext.ts'
import type { UserContext } from './userContext.ts'
import { UserContexts } from './userContexts.ts'

const habit = (name: string) => catalogue.find((each) => each.name === name)!
const own = { ...habit('Water'), id: 900, name: 'Call mum', creatorId: 7 }
const habits = () => service(HabitsService)

beforeEach(async () => {
  vi.stubGlobal('fetch', async (_address: string, { method }: RequestInit) =>
    // What is asked for after a change does not come.
    method === 'GET' ? new Response('', { status: 500 }) : new Response('', { status: 200 }),
  )
  newPhone()
  await startApp()
  await signIn()
  service(OverlayService).modalPopup.confirm = () => Promise.resolve()
})

it.each<[string, Partial<UserContext>, change: () => unknown, seen: () => unknown, expected: unknown]>([
  [
    'a habit that is no longer tracked',
    { habitContext: { habitValues: [habit('Mood'), habit('Sleep')] } },
    () => service(HabitCatalogue).removeLocalHabit(habit('Sleep').id),
    () => habits().accountHabits.map(({ name }) => name),
    ['Mood'],
  ],
  [
    'a habit that is tracked now',
    { habitContext: { habitValues: [habit('Mood')] } },
    () => service(HabitCatalogue).addLocalHabit(habit('Sleep')),
    () => habits().accountHabits.map(({ name }) => name),
    ['Mood', 'Sleep'],
  ],
  [
    'an own habit that was deleted',
    { potentialHabits: [own] },
    () => service(HabitCatalogue).deleteCustomHabit(own.id),
    () => habits().potentialHabits,
    [],
  ],
  [
    'a sleep routine that was removed, though the new list does not come',
    { sleepRoutineContext: { routines: [{ id: 5, categories: [] }] } } as object,
    () => service(SleepRoutineService).removeRoutine(5),
    () => service(SleepRoutineService).getRoutinesCount(),
    0,
  ],
  [
    'a message that was read',
    { userMessages: [{ id: 1, message: 'Your report is ready.' }] },
    () => service(UserNotificationService).markReadUserAccountNotification(1),
    () => service(UserNotificationService).userAccountNotifications,
    [],
  ],
  [
    'a chat that was read',
    { userNotification: { groupNotifications: { 5: {} } } },
    () => service(UserNotificationService).noteReadGroup(5),
    () => service(UserNotificationService).getUserNotification().groupNotifications,
    {},
  ],
  [
    'terms that were accepted',
    { consentContext: { consents: [] } },
    () => service(ConsentService).userAcceptTerms(),
    () => service(ConsentService).shouldViewTerms(),
    false,
  ],
  [
    'a card that was removed',
    { feedContext: { feedItems: [{ type: 'therapy' }] } } as Partial<UserContext>,
    () => service(FeedService).setDiscoverPreferences('therapy', 'NEVER', true),
    () => service(FeedService).getItemOfType('therapy')?.dismissed,
    true,
  ],
])('a user context that was on its way does not undo %s', async (_, parts, change, seen, expected) => {
  const context = () => structuredClone({ accountUser: { userId: 1001, user: { id: 1001 } }, ...parts })
  await initializeUserContext({ ...context(), request: ++service(UserContexts).asked } as UserContext)
  const request = ++service(UserContexts).asked
  await change()
  await initializeUserContext({ ...context(), request } as UserContext)
  expect(seen()).toEqual(expected)
})
