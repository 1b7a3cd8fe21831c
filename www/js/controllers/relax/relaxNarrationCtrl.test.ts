import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { ActivityCatalogue } from '../../clientservices/activities/activityCatalogue.ts'
import { ActivityService } from '../../clientservices/activities/activityService.ts'
import { Environment } from '../../clientservices/core/environmentService.ts'
import { HttpFailure } from '../../clientservices/core/httpReply.ts'
import { Downloads } from '../../clientservices/media/downloads.ts'
import { OverlayService } from '../../clientservices/shell/overlayService.ts'
import { RouterService } from '../../clientservices/shell/routerService.ts'
import { ShellService } from '../../clientservices/shell/shellService.ts'
import { broadcast, forgetListeners } from '../../foundation/events.ts'
import { forgetServices, service } from '../../foundation/reactive.ts'
import { audio, type PlayerStatus } from '../../platform/audio.ts'
import { files } from '../../platform/files.ts'
import { Sound } from '../../testing/fakePlayer.ts'
import { RelaxNarrationCtrl } from './relaxNarrationCtrl.ts'

let sounds: Map<string, Sound>
const recorded = vi.fn()
const narration = () => sounds.get('file:meditations/rain.mp3')!
const seconds = (count: number) => vi.advanceTimersByTimeAsync(count * 1000)

beforeEach(async () => {
  vi.useFakeTimers()
  forgetServices()
  forgetListeners()
  recorded.mockClear()
  sounds = new Map()
  Object.assign(audio, {
    open: (source: string, tell?: (status: PlayerStatus) => void) => {
      const sound = new Sound(source.includes('rain') ? 60 : 20, tell)
      sounds.set(source, sound)
      return sound
    },
  })
  Object.assign(files, {
    list: async (folder: string) => (folder === 'meditations' ? ['rain.mp3'] : []),
    address: async (path: string) => (path.endsWith('/rain.mp3') ? `file:${path}` : undefined),
    size: async () => 1000,
  })
  const group = { id: 1, title: '', description: '' }
  service(ActivityCatalogue).setMeditationActivities([
    {
      ...{ id: 5, title: 'Rain', group, audio: 'rain.mp3', audioLength: 60, size: 1000 },
      activity: { id: 105, activity: 'COMPLETED_SLEEP' },
    },
    { id: 3, title: 'Quiet', group, activity: { id: 10, activity: 'COMPLETED_UNGUIDED_MEDITATION' } },
  ])
  Object.assign(service(ActivityService), { recordActivity: recorded })
  void service(Downloads).checkExistingFiles()
  await service(RouterService).go('app.home')
  await service(RouterService).go('app.relax')
})

afterEach(() => vi.useRealTimers())

async function open(params: Record<string, string>) {
  await service(RouterService).go('app.narration-exercise', params)
  const screen = new RelaxNarrationCtrl(service(RouterService).current!)
  await seconds(0)
  return screen
}

it('plays a narration after five seconds, records it once and returns to where it was opened', async () => {
  const screen = await open({ src: 'rain.mp3', bgAudioSource: 'Ocean' })
  await seconds(4.8)
  expect([narration().playedAt, screen.elapsedTime]).toEqual([undefined, '01:00'])
  await seconds(0.3)
  expect(narration().playedAt).toBeDefined()
  expect(sounds.get('img/background-sounds/Ocean.ogg')!.volume).toBeGreaterThan(0.1)

  await seconds(20)
  screen.pause()
  await seconds(100)
  expect([screen.elapsedTime, narration().playedAt]).toEqual(['00:39', undefined])
  screen.pause()
  await seconds(40)
  expect(screen.finished).toBe(true)
  narration().tell('stopped')
  await seconds(5)
  expect(recorded.mock.calls).toEqual([['COMPLETED_SLEEP', undefined, undefined]])
  expect(service(RouterService).current?.name).toBe('app.relax')
})

it('rings when the time of a soundscape is up, and closes it softly', async () => {
  const screen = await open({ bgAudioSource: 'Ocean', meditationLength: '5', playBell: 'true' })
  await seconds(5 + 299.5)
  expect([screen.elapsedTime, screen.finished]).toEqual(['00:00', false])
  await seconds(1.5)
  expect(sounds.get('img/buddhist-bell.mp3')!.playedAt).toBeDefined()
  await seconds(11)
  expect(sounds.get('img/background-sounds/Ocean.ogg')!.volume).toBe(0)
  expect(recorded).not.toHaveBeenCalled()
  await seconds(11)
  expect(recorded).toHaveBeenCalledExactlyOnceWith('COMPLETED_UNGUIDED_MEDITATION', undefined, undefined)
})

it('lets the sound go on where the member wants that, until they have had enough', async () => {
  const screen = await open({ src: 'rain.mp3', bgAudioSource: 'Ocean', meditationMode: 'true' })
  await seconds(600)
  // It counts already: the phone may end the app before the member comes back.
  expect([screen.phase, recorded.mock.calls.length]).toEqual(['lasting', 1])
  const background = sounds.get('img/background-sounds/Ocean.ogg')!
  expect(background.playedAt).toBeDefined()
  // A call.
  background.pause()
  background.tell('paused')
  expect([screen.paused, screen.canToggle]).toEqual([true, true])
  screen.pause()
  expect(background.playedAt).toBeDefined()
  await screen.finishExercise()
  expect(recorded).toHaveBeenCalledOnce()
})

it('fetches a narration again when the network is back, and leads back when there is none', async () => {
  const downloads = service(Downloads)
  const fetchAddress = vi.fn(() => Promise.reject(new Error('No reply')))
  downloads.getStreamingAppMeditationURL = fetchAddress
  const alert = vi.spyOn(service(OverlayService), 'showAlert').mockResolvedValue(undefined as never)
  let isOnline = false
  service(Environment).isOnline = () => isOnline
  await open({ src: 'other.mp3' })
  expect([fetchAddress.mock.calls.length, alert.mock.calls.length]).toEqual([1, 0])
  isOnline = true
  broadcast('event:online')
  await seconds(0)
  expect(fetchAddress).toHaveBeenCalledTimes(2)
  expect(alert).toHaveBeenCalledOnce()
  expect(service(RouterService).current?.name).toBe('app.relax')
})

it('goes on at the same second when a stream has broken off without a network', async () => {
  let address = 0
  let hasAnswers = true
  service(Downloads).getStreamingAppMeditationURL = async () => {
    if (!hasAnswers) throw new HttpFailure({ config: {} } as never, false)
    return { url: `https://rain.example/${++address}` }
  }
  let isOnline = true
  service(Environment).isOnline = () => isOnline
  const screen = await open({ src: 'other.mp3' })
  await seconds(25)
  isOnline = false
  const broken = sounds.get('https://rain.example/1')!
  broken.pause()
  broken.tell('none')
  await seconds(60)
  expect(screen.elapsedTime).toBe('LOADING...')
  // The phone is sooner convinced than the network answers.
  hasAnswers = false
  isOnline = true
  broadcast('event:online')
  await seconds(4)
  hasAnswers = true
  await seconds(11)
  expect(sounds.get('https://rain.example/2')!.getCurrentPosition()).toBeCloseTo(30, 0)

  // One that never sounds is given up.
  const alert = vi.spyOn(service(OverlayService), 'showAlert').mockResolvedValue(undefined as never)
  for (const source of [2, 3]) {
    const sound = sounds.get(`https://rain.example/${source}`)!
    sound.pause()
    sound.tell('none')
    await seconds(0)
  }
  expect([alert.mock.calls.length, address]).toEqual([1, 3])
})

it('pauses while it asks whether to leave, and records nothing for who does', async () => {
  const screen = await open({ src: 'rain.mp3' })
  await seconds(11)
  let answer: (isSure: boolean) => void = () => {}
  service(OverlayService).showConfirm = () => new Promise((resolve) => (answer = resolve))
  service(ShellService).goBack()
  expect(screen.paused).toBe(true)
  answer(false)
  await seconds(0)
  expect(screen.paused).toBe(false)
  service(ShellService).goBack()
  answer(true)
  await seconds(0)
  screen.end()
  await seconds(100)
  expect([service(RouterService).current?.name, recorded.mock.calls.length]).toEqual(['app.relax', 0])
})

it('follows the phone when that pauses the sound', async () => {
  const screen = await open({ src: 'rain.mp3' })
  await seconds(11)
  narration().tell('paused')
  expect(screen.paused).toBe(true)
})

it('starts a streamed narration when its address comes late, and asks for none by a path', async () => {
  let arrive: (reply: { url: string }) => void = () => {}
  const downloads = service(Downloads)
  downloads.getStreamingAppMeditationURL = () => new Promise((resolve) => (arrive = resolve))
  const screen = await open({ src: 'other.mp3' })
  await seconds(8)
  expect(screen.elapsedTime).toBe('LOADING...')
  arrive({ url: 'https://files.example/other.mp3' })
  await seconds(1)
  expect(sounds.get('https://files.example/other.mp3')!.playedAt).toBeDefined()
  screen.end()

  forgetServices()
  Object.assign(service(Environment), { serverURL: 'https://server.example' })
  await expect(service(Downloads).getStreamingAppMeditationURL('../secret.mp3')).rejects.toThrow('name')
})

it('records an exercise that was opened before the catalogue was there', async () => {
  const catalogue = service(ActivityCatalogue)
  const { COMPLETED_SLEEP: sleep } = catalogue.activities
  delete catalogue.activities.COMPLETED_SLEEP
  const screen = await open({ src: 'rain.mp3' })
  expect(screen.title).toBe('')
  catalogue.activities.COMPLETED_SLEEP = sleep!
  expect(screen.title).toBe('Rain')
  await seconds(70)
  expect(recorded).toHaveBeenCalledExactlyOnceWith('COMPLETED_SLEEP', undefined, undefined)
})
