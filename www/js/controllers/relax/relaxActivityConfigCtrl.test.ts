import { beforeEach, expect, it, vi } from 'vitest'
import type { Meditation } from '../../clientservices/relax/meditation.ts'
import { RelaxService } from '../../clientservices/relax/relaxService.ts'
import { RouterService } from '../../clientservices/shell/routerService.ts'
import { forgetListeners } from '../../foundation/events.ts'
import { forgetServices, service } from '../../foundation/reactive.ts'
import { RelaxActivityConfigCtrl } from './relaxActivityConfigCtrl.ts'

const rain: Meditation = { id: 5, title: 'Rain', activity: { id: 105, activity: 'COMPLETED_SLEEP' } }

beforeEach(() => {
  forgetServices()
  forgetListeners()
  Object.assign(service(RelaxService), {
    getMeditations: async () => [rain],
    getMeditationsPreferences: async () => [],
  })
})

it.each([
  ['shows an exercise that only the new catalogue has', '5', 'app.relax-activityConfig', 'Rain'],
  ['leads to all exercises where there is no such one', '999', 'app.relax', undefined],
])('%s', async (_, meditationId, screenName, title) => {
  const router = service(RouterService)
  await router.go('app.relax-activityConfig', { meditationId })
  const screen = new RelaxActivityConfigCtrl(router.current!)
  screen.entered()
  await vi.waitFor(() =>
    expect([router.current?.name, screen.exerciseObj?.title]).toEqual([screenName, title]),
  )
  expect(router.previous).toBeUndefined()
})
