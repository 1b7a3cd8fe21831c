import { beforeEach, expect, it, vi } from 'vitest'
import { broadcast } from '../../foundation/events.ts'
import { service } from '../../foundation/reactive.ts'
import { newPhone, signIn, startApp } from '../../testing/runningApp.ts'
import { RouterService } from '../shell/routerService.ts'
import { MeditationHabit } from './meditationHabit.ts'
import type { PathDayActivity } from './path.ts'
import { PathCompletion } from './pathCompletion.ts'

const MEDITATING = 16
const place = { pathId: 5, pathDayId: 501 }
const activity: PathDayActivity = { ...place, id: 50101, type: 'ACTIVITY', activityId: 80, name: '' }
const completed = vi.fn()

beforeEach(async () => {
  newPhone()
  vi.stubGlobal('fetch', async () => Response.json([]))
  await startApp()
  await signIn()
  completed.mockClear()
  Object.assign(service(PathCompletion), { completePathActivity: completed })
  service(MeditationHabit).start(activity)
  await service(RouterService).settled
})

it('is done as soon as the member tracks meditating, and only once', () => {
  expect(service(RouterService).current?.name).toBe('app.paths-habits')
  broadcast('event:addedHabits', { habitIds: [2, 3] })
  expect(completed).not.toHaveBeenCalled()
  broadcast('event:addedHabits', { habitIds: [2, MEDITATING] })
  broadcast('event:addedHabits', { habitIds: [MEDITATING] })
  expect(completed).toHaveBeenCalledExactlyOnceWith(5, 501, 50101)
})

it('is not done by the next member', () => {
  service(MeditationHabit).logout()
  broadcast('event:addedHabits', { habitIds: [MEDITATING] })
  expect(completed).not.toHaveBeenCalled()
})
