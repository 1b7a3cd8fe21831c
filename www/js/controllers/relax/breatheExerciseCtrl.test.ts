/*
 * Runs the breathing exercise on fake timers and checks what the member would see and hear, what
 * is recorded and where the app ends up. Audio players, activity recording and the saving of
 * mindful minutes are replaced by fakes; the controller and the router are the real ones. Times
 * count from the opening of the screen, so the 2 seconds before the start come on top of the
 * breaths. A table of cases at the end checks affirmationSource by itself.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { ActivityService } from '../../clientservices/activities/activityService.ts'
import { affirmationSource } from '../../clientservices/relax/affirmations.ts'
import { HealthKitService } from '../../clientservices/habits/healthKitService.ts'
import { RouterService } from '../../clientservices/shell/routerService.ts'
import { forgetListeners } from '../../foundation/events.ts'
import { forgetServices, service } from '../../foundation/reactive.ts'
import { audio, type PlayerStatus } from '../../platform/audio.ts'
import { Sound } from '../../testing/fakePlayer.ts'
import { BreatheExerciseCtrl } from './breatheExerciseCtrl.ts'

const CALM = 'img/breathing-sounds/narration-visualization/female/I-am-calm.mp3'

let sounds: Map<string, Sound>
const recorded = vi.fn()
const mindful = vi.fn()
/**
 * The async form also lets promises settle between timers, which the loading of sounds needs.
 */
const seconds = (count: number) => vi.advanceTimersByTimeAsync(count * 1000)
const soundOf = (name: string) => sounds.get(`img/breathing-sounds/${name}.mp3`)!

beforeEach(async () => {
  vi.useFakeTimers()
  // Has to come before the patches below, which are meant for the new service instances.
  forgetServices()
  forgetListeners()
  recorded.mockClear()
  mindful.mockClear()
  sounds = new Map()
  Object.assign(audio, {
    open: (source: string, tell?: (status: PlayerStatus) => void) => {
      const sound = new Sound(4, tell)
      sounds.set(source, sound)
      return sound
    },
  })
  Object.assign(service(ActivityService), { recordActivity: recorded })
  Object.assign(service(HealthKitService), { saveMindfulMinutes: mindful })
  // Gives the exercise a screen to return to.
  await service(RouterService).go('app.relax')
})

afterEach(() => vi.useRealTimers())

async function open(params: Record<string, string> = {}) {
  await service(RouterService).go('app.breathe-exercise', params)
  return new BreatheExerciseCtrl(service(RouterService).current!)
}

it('leads through eight breaths, with words that grow louder, and returns', async () => {
  const screen = await open({ src: CALM, cycleLength: '8', breathingSounds: 'false' })
  await seconds(1.9)
  expect([screen.getExerciseHeader(), screen.getFilled()]).toEqual(['GET_READY...', 0])
  await seconds(0.3)
  // A cycle of 8 seconds takes the files for 5, the longest listed length that fits.
  expect([screen.getExerciseHeader(), soundOf('Inhale-5').volume]).toEqual(['INHALE', 0.15])
  // The first of eight breaths: 0.5 + 0.5 * 1 / 8.
  expect(sounds.get(CALM)!.volume).toBe(0.5625)
  expect(sounds.get('img/background-sounds/Ocean.ogg')!.playedAt).toBeDefined()
  await seconds(3.6)
  expect(screen.getFilled()).toBeGreaterThan(0.98)
  expect(soundOf('Exhale-5').playedAt).toBeUndefined()
  await seconds(0.5)
  expect([screen.getExerciseHeader(), soundOf('Exhale-5').getCurrentPosition()]).toEqual([
    'EXHALE',
    expect.closeTo(0.2, 0),
  ])
  // Leads to 60.3 seconds of running, within the eighth cycle, which lasts from 56 to 64.
  await seconds(56)
  expect([screen.cycle, sounds.get(CALM)!.volume, recorded.mock.calls.length]).toEqual([8, 1, 0])
  await seconds(4)
  expect(recorded).toHaveBeenCalledExactlyOnceWith('COMPLETED_POSITIVE_VISUALIZATION', undefined, undefined)
  expect([screen.getExerciseHeader(), mindful.mock.calls.length]).toEqual(['FINISHED', 0])
  await seconds(4)
  // 64 seconds of breathing and 4 of closing, since the watch runs on until the exercise finishes.
  expect(mindful).toHaveBeenCalledExactlyOnceWith(expect.closeTo(68, 0))
  expect([recorded.mock.calls.length, service(RouterService).current?.name]).toEqual([1, 'app.relax'])
})

it('goes on after a pause where the breath was, and starts at once for who pauses before the start', async () => {
  const screen = await open({ breathingSounds: 'false', bgAudioSource: 'none' })
  await seconds(1)
  screen.pause()
  await seconds(60)
  expect([screen.started, screen.getExerciseHeader()]).toEqual([false, 'PAUSED'])
  screen.pause()
  // Going on sets startsAfter to 0, so about 2.5 of these seconds are breath. Waiting out the
  // countdown would leave only about 1.6.
  await seconds(2.6)
  const filled = screen.getFilled()
  const heard = soundOf('Inhale-10').getCurrentPosition()
  expect([filled > 0.4, heard > 2.3]).toEqual([true, true])
  soundOf('Inhale-10').tell('paused')
  expect(screen.paused).toBe(true)
  await seconds(60)
  expect([screen.getFilled(), soundOf('Inhale-10').playedAt]).toEqual([filled, undefined])
  screen.pause()
  expect(screen.getFilled()).toBe(filled)
  expect(soundOf('Inhale-10').getCurrentPosition()).toBe(heard)
})

it('breathes on after the last cycle for who wants that, until they have had enough', async () => {
  const screen = await open({ src: CALM, cycleLength: '5', meditationMode: 'true' })
  // Eight cycles of 5 seconds end at 40, so this is the middle of a ninth, where the lungs are
  // full.
  await seconds(2 + 42.5)
  expect([screen.phase, screen.getExerciseTitle()]).toEqual(['lasting', 'RELAX_ACTIVITY_COMPLETE'])
  expect([screen.getFilled() > 0.9, sounds.get(CALM)!.volume]).toEqual([true, 1])
  expect([...sounds.keys()].filter((name) => name.includes('hale'))).toEqual([])
  await seconds(60)
  await screen.finishExercise()
  expect(recorded).toHaveBeenCalledOnce()
  // 42.5 and 60 seconds: the lasting phase counts too, though the activity was recorded once, as
  // that phase began.
  expect(mindful).toHaveBeenCalledWith(expect.closeTo(102.5, 0))
})

it('offers to go on when a call pauses the very end', async () => {
  const screen = await open({ cycleLength: '5', cycles: '1' })
  await seconds(2 + 5.3)
  expect([screen.phase, screen.canToggle]).toEqual(['closing', false])
  // Stops the watch about 0.3 seconds into closing, so the minute that follows does not end the
  // screen.
  sounds.get('img/background-sounds/Ocean.ogg')!.tell('paused')
  await seconds(60)
  expect([screen.phase, screen.canToggle]).toEqual(['closing', true])
  screen.pause()
  await seconds(4)
  expect(service(RouterService).current?.name).toBe('app.relax')
})

it('is where the clock is when the phone has let the app sleep', async () => {
  const screen = await open({ cycles: '6' })
  await seconds(4)
  // Moves the date without firing timers. The next tick finds about 35.1 seconds of running: the
  // exhaling half of the fourth cycle.
  vi.setSystemTime(Date.now() + 33_000)
  await seconds(0.1)
  expect([screen.cycle, screen.inhale]).toEqual([4, false])
  // The run now ends on a tick more than 5 seconds after the previous one, so the closing phase is
  // skipped.
  vi.setSystemTime(Date.now() + 600_000)
  await seconds(0.1)
  expect([recorded.mock.calls.length, service(RouterService).current?.name]).toEqual([1, 'app.relax'])
})

// Lying in the narration folder is not enough, as the second row shows, and a recording must have
// the name of the active one.
it.each([
  [CALM, { packaged: CALM, sentence: 'I am calm' }],
  ['img/breathing-sounds/narration-visualization/female/You-are-weak.mp3', undefined],
  ['breathe4.m4a', { recording: 'recordings/7-breathe4.m4a' }],
  ['thoughts4.m4a', undefined],
  ['https://elsewhere.example/narration-visualization/a.mp3', undefined],
  ['img/breathing-sounds/narration-visualization/../../../../secret.mp3', undefined],
  ['../thoughts/private.m4a', undefined],
  [undefined, undefined],
])('plays from an address only what is the app’s or the member’s own: %s', (src, source) =>
  expect(affirmationSource(src, { fileName: 'breathe4.m4a', path: 'recordings/7-breathe4.m4a' })).toEqual(
    source,
  ),
)
