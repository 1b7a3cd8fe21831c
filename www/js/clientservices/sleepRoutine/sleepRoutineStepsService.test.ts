/*
 * Checks which screen follows which when a routine is walked through at bedtime. Each case starts
 * the app on a new phone, replaces the router's `go` with a spy that opens nothing, and compares
 * the state name it was given. The first table covers the order and what is skipped, the second
 * the one screen that needs a network.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import { service } from '../../foundation/reactive.ts'
import { newPhone, startApp, switchNetwork } from '../../testing/runningApp.ts'
import { OverlayService } from '../shell/overlayService.ts'
import { RouterService } from '../shell/routerService.ts'
import type { SleepRoutine } from './sleepRoutine.ts'
import { SleepRoutineStepsService } from './sleepRoutineStepsService.ts'

beforeEach(async () => {
  newPhone()
  await startApp()
})

/** By the keys of its active steps, section after section. */
function routineOf(sections: Record<string, string[]>): SleepRoutine {
  // Each section also gets a switched-off step. A section given as an empty list therefore still
  // has a step, but no active one, and must be skipped.
  const categories = Object.entries(sections).map(([key, steps]) => ({
    ...{ key, description: '' },
    steps: [...steps, '-OFF'].map((step, id) => ({ id, key: step, title: step, active: step !== '-OFF' })),
  }))
  const times = { bedTime: '22:00', remindEarly: false, notificationTime: '22:00', notificationId: null }
  return { id: 5, title: 'Weekend', ...times, categories }
}

/**
 * The put-away list stands before the to-do list here, yet the cases expect the to-do list first:
 * the service's own order counts, not the routine's. The strategy step appears twice and must
 * still lead to one screen.
 */
const full = routineOf({
  PREPARE_MY_ROOM: ['PREPARE_MY_ROOM_STEP'],
  PREPARE_MYSELF: ['WRITE_PUT_AWAY_LIST', 'MAKE_TODO_LIST'],
  MY_STRATEGIES: ['MY_STRATEGY_STEP', 'MY_STRATEGY_STEP'],
})
const onlyStrategies = routineOf({ PREPARE_MY_ROOM: [], MY_STRATEGIES: ['MY_STRATEGY_STEP'] })
/**
 * Neither `DREAMS` nor `STRETCH` is known to the service, so the walk passes both sections and
 * arrives at the room.
 */
const ofLaterApps = routineOf({ DREAMS: ['DREAM'], PREPARE_MYSELF: ['STRETCH'], PREPARE_MY_ROOM: ['ANY'] })

it.each<[SleepRoutine, section: string | undefined, step: string | undefined, screen: string]>([
  [full, undefined, undefined, 'prep-room'],
  [full, 'PREPARE_MY_ROOM', undefined, 'make-todo-list'],
  [full, 'PREPARE_MYSELF', 'MAKE_TODO_LIST', 'put-away-list'],
  [full, 'PREPARE_MYSELF', 'WRITE_PUT_AWAY_LIST', 'strategies'],
  [full, 'MY_STRATEGIES', 'MY_STRATEGY_STEP', 'end'],
  // Taken out of the routine while its screen was open.
  [full, 'PREPARE_MYSELF', 'LIMIT_BAD_HABITS', 'make-todo-list'],
  [onlyStrategies, undefined, undefined, 'strategies'],
  [onlyStrategies, 'PREPARE_MY_ROOM', undefined, 'strategies'],
  [ofLaterApps, undefined, undefined, 'prep-room'],
  [routineOf({}), undefined, undefined, 'end'],
])('leads on past what is no part of the routine (%#)', async (routine, section, step, screen) => {
  const go = vi.spyOn(service(RouterService), 'go').mockResolvedValue()
  const steps = service(SleepRoutineStepsService)
  // Without a step the case asks for the section after the given one, or for the first if there is
  // none.
  await (section && step
    ? steps.goToNextStep(routine, section, step)
    : steps.goToNextSection(routine, section))
  expect(go).toHaveBeenCalledOnce()
  expect(go.mock.calls[0]![0]).toBe(`app.sleep-routine-${screen}`)
  // The end screen is opened without a routine's id, so there is nothing to compare.
  if (screen !== 'end') expect(go.mock.calls[0]![1]).toEqual({ id: 5 })
})

it.each([
  ['still missing', false, 'strategies'],
  ['back', true, 'put-away-list'],
])('once the member knows that the network is missing, leads on (%s)', async (_, isBack, screen) => {
  const go = vi.spyOn(service(RouterService), 'go').mockResolvedValue()
  await switchNetwork(false)
  const alert = vi.spyOn(service(OverlayService), 'showAlert').mockImplementation(async () => {
    // Nothing may open before the member has seen the alert. The network then changes while it is
    // showing, because the service looks again once it is closed.
    expect(go).not.toHaveBeenCalled()
    await switchNetwork(isBack)
  })
  await service(SleepRoutineStepsService).goToNextStep(full, 'PREPARE_MYSELF', 'MAKE_TODO_LIST')
  await switchNetwork(true)
  expect(alert).toHaveBeenCalledOnce()
  // Comparing the whole list also rules out that the skipped screen was opened first.
  expect(go.mock.calls.map(([name]) => name)).toEqual([`app.sleep-routine-${screen}`])
})
