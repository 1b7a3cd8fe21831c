import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { OverlayService } from '../../clientservices/shell/overlayService.ts'
import { RouterService } from '../../clientservices/shell/routerService.ts'
import { AudioService } from '../../clientservices/thoughts/audioService.ts'
import { forgetBackActions } from '../../foundation/backButton.ts'
import { service } from '../../foundation/reactive.ts'
import type { OpenModal } from '../../overlays/modalStack.ts'
import { audio, type PlayerStatus } from '../../platform/audio.ts'
import { files } from '../../platform/files.ts'
import { soundDecoder } from '../../platform/soundDecoder.ts'
import { newPhone, signIn, startApp, switchNetwork } from '../../testing/runningApp.ts'
import { t } from '../../texts.ts'
import { RethinkReplayCtrl } from './rethinkReplayCtrl.ts'

/** What the phone's player plays: 20 seconds. */
const player = { position: 0, tell: undefined as unknown as (status: PlayerStatus) => void }
let screen: RethinkReplayCtrl | undefined

beforeEach(async () => {
  newPhone()
  forgetBackActions()
  Object.assign(files, { read: async () => new Blob(['sound']), address: async (path: string) => path })
  Object.assign(soundDecoder, { decode: async () => ({ samples: new Float32Array(1), duration: 20 }) })
  Object.assign(audio, {
    open: (_: string, onStatus: (status: PlayerStatus) => void) => {
      player.tell = onStatus
      return {
        play: () => onStatus('running'),
        pause: () => onStatus('paused'),
        release() {},
        seekTo: (milliseconds: number) => (player.position = milliseconds / 1000),
        getCurrentPosition: () => player.position,
        getDuration: () => 20,
      }
    },
  })
  await startApp()
  await switchNetwork(false)
  await signIn()
  service(AudioService).setActiveSource('thoughts', 'thoughts1.m4a')
  const overlays = service(OverlayService)
  overlays.showAlert = vi.fn(async () => {})
  overlays.modal.open = vi.fn(async () => ({}) as OpenModal)
  overlays.modal.close = async () => {}
})

afterEach(() => screen?.end())

/** Its waves are 400 pixels wide. */
async function open() {
  screen?.end()
  await service(RouterService).go('app.rethink-replay', { duration: 19 })
  screen = new RethinkReplayCtrl(service(RouterService).current!)
  await vi.waitFor(() => expect(screen!.loading).toBe(false))
  screen.width = 400
  return screen
}

it('marks traps where they are heard, and keeps them over a look at the help', async () => {
  let replay = await open()
  const { modal } = service(OverlayService)
  replay.playPause()
  replay.seekTo(3)
  replay.markAudio()
  expect(replay.playing).toBe(false)
  replay.setNegativeThought('judging')
  replay.setNegativeThought('mind_reading')
  replay.assignThoughts()
  player.tell('stopped')

  // A mark lies where it goes on: no window opens for that.
  replay.seekTo(3)
  replay.showHelp()
  replay = await open()
  expect(modal.open).toHaveBeenCalledOnce()
  expect(replay).toMatchObject({ currentTime: 3, replay: { finishedPlaying: true } })

  replay.setPosition(3.2)
  expect(modal.open).toHaveBeenCalledTimes(2)
  replay.setNegativeThought('judging')
  replay.closeEmotionModal()
  expect(replay.getMarkCount()).toBe(1)

  replay.nextStep()
  replay.nextStep()
  const tag = { tagString: 'judging,mind_reading', tagTypeString: 'negative', tagTime: 2.9 }
  const thoughts = service(AudioService).unfinishedThoughts
  expect(thoughts.map(({ recordings }) => recordings.thought)).toMatchObject([
    { title: 'thoughts1.m4a', duration: 20, tags: [tag] },
  ])
})

it('can be finished on a phone that cannot read the recording', async () => {
  Object.assign(soundDecoder, { decode: async () => undefined })
  const replay = await open()
  expect(service(OverlayService).showAlert).toHaveBeenCalledWith(t('THOUGHTS_PHONE_RENDERING_PROMPT'))
  replay.playPause()
  expect(replay.duration).toBe(20)
  player.tell('stopped')
  expect(replay.replay.finishedPlaying).toBe(true)
})

it('makes way for another thought when what was spoken is gone', async () => {
  await open()
  Object.assign(files, { read: async () => undefined })
  const router = service(RouterService)
  await router.go('app.thoughts-list')
  await router.go('app.rethink-replay')
  screen = new RethinkReplayCtrl(router.current!)
  await vi.waitFor(() => expect(router.current!.name).toBe('app.thoughts-list'))
  expect(service(AudioService).unfinishedThoughts).toEqual([])
})
