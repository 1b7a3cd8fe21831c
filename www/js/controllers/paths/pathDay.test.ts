import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { ActivityService } from '../../clientservices/activities/activityService.ts'
import { CollectionItemService } from '../../clientservices/activities/collectionItemService.ts'
import { DoneService } from '../../clientservices/activities/doneService.ts'
import { AudioCardService } from '../../clientservices/media/audioCardService.ts'
import type { PathDayActivity } from '../../clientservices/paths/path.ts'
import { PathCompletion } from '../../clientservices/paths/pathCompletion.ts'
import { PathService } from '../../clientservices/paths/pathService.ts'
import { VideoService } from '../../clientservices/media/videoService.ts'
import { OverlayService } from '../../clientservices/shell/overlayService.ts'
import { RouterService } from '../../clientservices/shell/routerService.ts'
import { broadcast, on } from '../../foundation/events.ts'
import { service } from '../../foundation/reactive.ts'
import { audio, type PlayerStatus } from '../../platform/audio.ts'
import { mediaCard } from '../../platform/mediaCard.ts'
import { Sound } from '../../testing/fakePlayer.ts'
import { newPhone, signIn, startApp, switchNetwork } from '../../testing/runningApp.ts'
import { PathDayCtrl } from './pathDayCtrl.ts'

const LESSON = 51101
const OTHER = 51102
const VIDEO = 51103

/** Says what it does, as players do. */
class ToldSound extends Sound {
  override play() {
    super.play()
    this.tell('running')
  }
  override pause() {
    super.pause()
    this.tell('paused')
  }
  override release() {
    super.pause()
  }
  override seekTo() {
    this.stop()
  }
}

let sounds: Map<string, Sound>
let answers: boolean[]
const completed = vi.fn()
const celebrated = vi.fn()
const seconds = (count: number) => vi.advanceTimersByTimeAsync(count * 1000)

beforeEach(async () => {
  newPhone()
  vi.stubGlobal('fetch', async () => Response.json([]))
  await startApp()
  await switchNetwork(true)
  await signIn({}, [{ preference: 'completed_journey_intro_5', value: 'true' }])
  vi.useFakeTimers()
  sounds = new Map()
  Object.assign(audio, {
    open: (source: string, tell?: (status: PlayerStatus) => void) => {
      sounds.set(source, new ToldSound(60, tell))
      return sounds.get(source)
    },
  })
  completed.mockClear()
  celebrated.mockClear()
  answers = []
  Object.assign(service(OverlayService), { showConfirm: async () => answers.shift() })
  follow()
  Object.assign(service(PathCompletion), {
    completePathActivity: (...ids: number[]) => completed(ids[2]),
    checkLastPathDayActivity: ({ id }: PathDayActivity) => celebrated(id),
  })
})

afterEach(() => vi.useRealTimers())

/** A day with two lessons and a film, of which the member has done the first so many. */
function follow(done = 2) {
  const place = { pathId: 5, pathDayId: 511 }
  const pathDayActivities: PathDayActivity[] = [
    { ...place, id: LESSON, type: 'LESSON', name: 'One', url: 'one.mp3' },
    { ...place, id: OTHER, type: 'AUDIO', name: 'Two', url: 'two.mp3' },
    { ...place, id: VIDEO, type: 'VIDEO', name: 'Film', originalUrl: '{"url":"film.mp4"}' },
  ]
  const pathProgress = pathDayActivities
    .slice(0, done)
    .map(({ id }) => ({ ...place, pathDayActivityId: id, updatedAt: 0 }))
  const pathDays = [{ id: 511, pathId: 5, ordinal: 0, name: 'A day', pathDayActivities }]
  service(PathService).setPathContext({ paths: [{ id: 5, name: '', pathDays }], pathProgress })
}

async function open(params: object = {}) {
  const router = service(RouterService)
  await router.go('app.path-day', { pathId: 5, dayId: 511, ...params })
  const screen = new PathDayCtrl(router.current!)
  screen.beforeEnter()
  const perform = async (id: number) => {
    await screen.performActivity(screen.pathDay!.pathDayActivities.find((activity) => activity.id === id)!)
  }
  return { screen, perform }
}

it('plays one lesson at a time, to which the card of the lock screen belongs', async () => {
  const card = vi.spyOn(service(AudioCardService), 'setupNotificationCard')
  const { screen, perform } = await open()
  await perform(LESSON)
  await seconds(10)
  expect(screen.audio.media[LESSON]!.time).toBe('0:10 / 1:00')
  answers = [false]
  await perform(OTHER)
  expect([sounds.size, sounds.get('one.mp3')!.playedAt]).toEqual([1, expect.any(Number)])

  answers = [true]
  await perform(OTHER)
  expect(sounds.get('one.mp3')!.playedAt).toBeUndefined()
  expect(sounds.get('two.mp3')!.playedAt).toBeDefined()
  card.mock.lastCall![1]()
  expect(sounds.get('two.mp3')!.playedAt).toBeUndefined()
  screen.end()
})

it('keeps the card of the lock screen while a lesson pauses and goes on', async () => {
  const [show, hide] = [vi.fn(async () => true), vi.fn()]
  Object.assign(mediaCard, { show, hide, setPlaying: () => {} })
  const { screen, perform } = await open()
  for (let tap = 0; tap < 3; tap++) await perform(LESSON)
  expect([show.mock.calls.length, hide.mock.calls.length]).toEqual([1, 0])
  screen.end()
  expect(hide).toHaveBeenCalledOnce()
})

it('pauses without a network, but does not start', async () => {
  const alert = vi.spyOn(service(OverlayService), 'showAlert').mockResolvedValue(undefined as never)
  const { screen, perform } = await open()
  await perform(LESSON)
  await switchNetwork(false)
  await perform(LESSON)
  expect(sounds.get('one.mp3')!.playedAt).toBeUndefined()
  expect(alert).not.toHaveBeenCalled()
  await perform(LESSON)
  expect(sounds.get('one.mp3')!.playedAt).toBeUndefined()
  expect(alert).toHaveBeenCalledOnce()
  screen.end()
})

it('completes a lesson once, on the return when it has ended in the background', async () => {
  const { screen, perform } = await open()
  await perform(LESSON)
  broadcast('event:appPaused')
  await seconds(60)
  sounds.get('one.mp3')!.tell('stopped')
  expect(completed).not.toHaveBeenCalled()
  broadcast('event:appResumed')
  expect([completed.mock.calls, celebrated.mock.calls]).toEqual([[[LESSON]], [[LESSON]]])
  expect([screen.audio.media[LESSON]!.time, screen.audio.isUnderWay]).toEqual(['1:00 / 1:00', false])

  await perform(LESSON)
  await seconds(5)
  screen.beforeLeave()
  await seconds(60)
  expect(completed).toHaveBeenCalledOnce()
})

it('gives the way back free when a lesson cannot be played, and tries it anew with the next tap', async () => {
  const { screen, perform } = await open()
  await perform(LESSON)
  const failed = sounds.get('one.mp3')!
  failed.tell('none')
  expect(screen.audio.isUnderWay).toBe(false)
  await perform(LESSON)
  expect(sounds.get('one.mp3')).not.toBe(failed)
  expect(screen.audio.media[LESSON]!.isPlaying).toBe(true)
  screen.end()
})

it.each([
  ['is not known yet', -1, 'app.path-day'],
  ['is nothing: the file is missing', 0, 'app.paths'],
])('a length that %s ends no lesson', async (_, length, place) => {
  const { screen, perform } = await open()
  await perform(LESSON)
  const sound = sounds.get('one.mp3')!
  sound.pause()
  sound.getDuration = () => length
  await perform(LESSON)
  await seconds(1)
  expect(completed).not.toHaveBeenCalled()
  expect(service(RouterService).current?.name).toBe(place)
  screen.end()
})

it.each([
  [0, []],
  [1, [[VIDEO]]],
])('a film of which %i per cent were seen completes %j', async (percentage, done) => {
  Object.assign(service(VideoService), { playVideo: async () => ({ status: 'stopped', percentage }) })
  const { screen, perform } = await open()
  await perform(VIDEO)
  expect([completed.mock.calls, celebrated.mock.calls, screen.videoClicked]).toEqual([done, [], false])
  screen.end()
})

it('tells once that the homework is done, and leads back to the care team', async () => {
  const told = vi.fn()
  on('request:completePathDayHomework', told)
  const { screen } = await open({ homeworkId: 7 })
  expect(told).not.toHaveBeenCalled()
  follow(3)
  follow(3)
  expect(told).toHaveBeenCalledOnce()
  screen.goBack()
  await service(RouterService).settled
  expect(service(RouterService).current?.name).toBe('app.careteam')
  expect(service(PathCompletion).activeHomeworkRequest).toBeNull()
  screen.end()
})

it('tells that homework is done which ends with a film', async () => {
  const told = vi.fn()
  on('request:completePathDayHomework', told)
  Object.assign(service(VideoService), { playVideo: async () => ({ status: 'stopped', percentage: 1 }) })
  completed.mockImplementationOnce(async () => {
    const film = { pathId: 5, pathDayId: 511, pathDayActivityId: VIDEO, updatedAt: 0 }
    service(PathService).addPathProgress([film])
    return true
  })
  const { screen, perform } = await open({ homeworkId: 7 })
  await perform(VIDEO)
  expect(told).toHaveBeenCalledOnce()
  screen.end()
})

it('gives up what a collection was waiting for: the next exercise is the journey’s', async () => {
  const items = service(CollectionItemService)
  items.setExternalCollectionActivity({ collectionId: 1, itemId: 2, title: '', type: 'THOUGHT' })
  const { screen, perform } = await open()
  await perform(OTHER)
  const record = vi.spyOn(service(ActivityService), 'recordActivity')
  service(DoneService).done({ activity: 'COMPLETED_RETHINK' })
  expect(record.mock.lastCall![0]).toBe('COMPLETED_RETHINK')
  screen.end()
})

it('leads back to its journey, and from there to where that was opened', async () => {
  const { screen } = await open({ backState: 'app.path', backStateParams: { backState: 'app.collection' } })
  screen.goBack()
  await service(RouterService).settled
  expect(service(RouterService).current).toMatchObject({
    name: 'app.path',
    params: { pathId: 5, backState: 'app.collection' },
  })
  screen.end()
})
