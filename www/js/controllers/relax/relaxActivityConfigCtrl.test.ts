import { beforeEach, expect, it, vi } from 'vitest'
import { ActivityCatalogue } from '../../clientservices/activities/activityCatalogue.ts'
import { ActivityService } from '../../clientservices/activities/activityService.ts'
import type { Meditation } from '../../clientservices/relax/meditation.ts'
import { RelaxService } from '../../clientservices/relax/relaxService.ts'
import { VideoService } from '../../clientservices/media/videoService.ts'
import { RouterService } from '../../clientservices/shell/routerService.ts'
import { forgetListeners } from '../../foundation/events.ts'
import { forgetServices, service } from '../../foundation/reactive.ts'
import { RelaxActivityConfigCtrl } from './relaxActivityConfigCtrl.ts'
import { RelaxCtrl } from './relaxCtrl.ts'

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

it('leads back to all exercises from one that was chosen there, wherever the last one was opened', async () => {
  const router = service(RouterService)
  await router.go('app.home')
  await router.go('app.relax-activityConfig', { meditationId: 5, backState: 'app.home' })
  new RelaxActivityConfigCtrl(router.current!).end()
  await router.go('app.relax')
  new RelaxCtrl(router.current!).entered()
  await router.go('app.relax-activityConfig', { meditationId: 5 })
  new RelaxActivityConfigCtrl(router.current!).goBack()
  await vi.waitFor(() => expect(router.current?.name).toBe('app.relax'))
})

it('plays a video that a link has led to, and records it', async () => {
  const recordActivity = vi.fn()
  const playVideo = vi.fn(async () => ({ status: 'stopped', percentage: 3 }))
  Object.assign(service(ActivityService), { recordActivity })
  Object.assign(service(VideoService), { playVideo })
  service(ActivityCatalogue).setMeditationActivities([
    { ...rain, videoUrl: 'https://films.example/rain.mp4' },
  ])
  const router = service(RouterService)
  await router.go('app.relax-activityConfig', { meditationId: 5, activitySource: 'COLLECTIONS' })
  const screen = new RelaxActivityConfigCtrl(router.current!)
  // A double tap plays and counts once.
  screen.startExercise()
  screen.startExercise()
  expect(playVideo).toHaveBeenCalledExactlyOnceWith('https://films.example/rain.mp4')
  expect(recordActivity).toHaveBeenCalledExactlyOnceWith('COMPLETED_SLEEP', undefined, 'COLLECTIONS')
  expect(router.current?.name).toBe('app.relax-activityConfig')
})
