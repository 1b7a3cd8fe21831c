import { afterAll, beforeEach, expect, it, vi } from 'vitest'
import { NotificationService } from '../../www/js/clientservices/core/notificationService.ts'
import { OverlayService } from '../../www/js/clientservices/shell/overlayService.ts'
import type {
  SleepRoutine,
  SleepRoutineContext,
} from '../../www/js/clientservices/sleepRoutine/sleepRoutine.ts'
import { SleepRoutineService } from '../../www/js/clientservices/sleepRoutine/sleepRoutineService.ts'
import { service } from '../../www/js/foundation/reactive.ts'
import { retrieveUserContext } from '../../www/js/clientservices/memberSession/retrieveUserContext.ts'
import { reminders } from '../../www/js/platform/reminders.ts'
import { switchNetwork } from '../../www/js/testing/runningApp.ts'
import type { MadeMember } from '../testing/newMember.ts'
import { openApp } from '../testing/openApp.ts'
import { startTestServer } from '../testing/testServer.ts'

const server = await startTestServer()
afterAll(server.close)

const ADDRESS = '/account/sleepRoutines/routines'
let member: MadeMember
let routines: SleepRoutineService

beforeEach(async () => {
  member = await server.newMember()
  await openApp(server, member)
  routines = service(SleepRoutineService)
})

const kept = async () => {
  const context = await server.contextOf(member.session)
  return context.sleepRoutineContext as SleepRoutineContext
}

function newRoutine(changes: Partial<SleepRoutine> = {}, hasSteps = true) {
  const routine = { ...routines.getDefaultRoutine(), ...changes }
  if (!hasSteps) for (const { steps } of routine.categories) for (const step of steps) step.active = false
  return routine
}

it.each([
  ['22:00', true, '21:30'],
  ['00:10', true, '23:40'],
  ['23:45', false, '23:45'],
])('reminds of a bedtime at %s, early: %s, at %s', async (bedTime, remindEarly, notificationTime) => {
  const draft = newRoutine({ bedTime, remindEarly })
  const { id } = await routines.createRoutine(draft)
  expect(draft.notificationTime).toBe(notificationTime)
  expect(routines.getRoutineById(id!)).toMatchObject({ bedTime, notificationTime, notificationId: 7000 })
})

it('keeps a routine without steps silent, and one that loses them ready to ring again', async () => {
  const silent = await routines.createRoutine(newRoutine({}, false))
  expect(silent.notificationId).toBeNull()
  expect(routines.canStartRoutine(silent)).toBe(false)
  await expect(routines.goToSleepRoutine(silent.id!)).rejects.toThrow('INACTIVE')
  await expect(routines.goToSleepRoutine(0)).rejects.toThrow('NOT_FOUND')

  const { id } = await routines.createRoutine(newRoutine())
  const { categories } = newRoutine({}, false)
  const emptied = await routines.updateRoutine(id!, { ...routines.getRoutineById(id!)!, categories })
  expect(emptied.notificationId).toBe(7000)
  expect(routines.isRoutineTurnedOn(emptied)).toBe(false)
})

it('changes what it hands out only through the server, and says what it cannot do', async () => {
  const alert = vi.spyOn(service(OverlayService), 'showAlert').mockResolvedValue()
  const { id } = await routines.createRoutine(newRoutine())
  const copy = routines.getRoutineById(id!)!
  copy.title = 'Weekend'
  expect(routines.getRoutines()[0]!.title).toBe('SLEEP_ROUTINE 1')
  await switchNetwork(false)
  await expect(routines.updateRoutine(id!, copy)).rejects.toThrow('OFFLINE')
  await expect(routines.createRoutine(copy)).rejects.toThrow('OFFLINE')
  expect(alert).toHaveBeenCalledTimes(2)
  await switchNetwork(true)
  await routines.updateRoutine(id!, copy)
  expect((await kept()).routines).toMatchObject([{ id, title: 'Weekend' }])

  vi.spyOn(service(OverlayService).modalPopup, 'confirm').mockResolvedValue()
  await server.nextReply(`${ADDRESS}/${id}`, member, { status: 500 })
  await expect(routines.removeRoutine(id!)).rejects.toThrow()
  expect(alert).toHaveBeenCalledTimes(3)
  await routines.removeRoutine(id!)
  expect(routines.hasRoutines()).toBe(false)
})

it('gives two routines reminders of their own when two phones have chosen the same', async () => {
  const schedule = vi.spyOn(reminders, 'schedule').mockResolvedValue(true)
  service(NotificationService).letSchedule()
  await routines.createRoutine(newRoutine())
  const other = { ...newRoutine({ title: 'Weekend' }), notificationId: 7000 }
  await server.post(ADDRESS, other, member.session)
  await retrieveUserContext()
  const ids = () => new Set(schedule.mock.calls.map(([{ id }]) => id))
  await vi.waitFor(() => expect(ids()).toEqual(new Set([7000, 7001])))
})

it('names the steps in the language of the member, each exercise one of the catalogue', async () => {
  const { defaultCategories } = await kept()
  expect(defaultCategories!.map(({ key, steps }) => [key, steps.length])).toEqual([
    ['PREPARE_MY_ROOM', 1],
    ['PREPARE_MYSELF', 3],
    ['MY_STRATEGIES', 5],
  ])
  const { body: exercises } = await server.get('/meditations', member.session)
  const known = (exercises as { activity: { id: number } }[]).map(({ activity }) => activity.id)
  for (const { meditationActivityId } of defaultCategories![2]!.steps)
    expect(known).toContain(meditationActivityId)
  await server.post('/account/preference', { preference: 'preferred_locale', value: 'fr' }, member.session)
  expect((await kept()).defaultCategories![0]!.description).toBe('Ma chambre')
})

it('lets nobody near the routines of another member, and takes no wrong values', async () => {
  const { id } = await routines.createRoutine(newRoutine())
  const [routine] = (await kept()).routines
  const stranger = await server.newMember()
  expect((await server.put(`${ADDRESS}/${id}`, routine, stranger.session)).status).toBe(404)
  await server.put(`${ADDRESS}/offline`, [{ id, notificationId: null }], stranger.session)
  for (const wrong of [
    { title: 'x'.repeat(41) },
    { notificationTime: '24:00' },
    { categories: [{ steps: [{ id: 99, active: true }] }] },
  ])
    expect((await server.put(`${ADDRESS}/${id}`, { ...routine, ...wrong }, member.session)).status).toBe(400)
  expect((await kept()).routines).toEqual([routine])
})
