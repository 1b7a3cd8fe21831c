import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { Environment } from '../../clientservices/core/environmentService.ts'
import { GeneralService } from '../../clientservices/core/generalService.ts'
import { OverlayService } from '../../clientservices/shell/overlayService.ts'
import { forgetServices, service } from '../../foundation/reactive.ts'
import { audio, type PlayerStatus } from '../../platform/audio.ts'
import { t } from '../../texts.ts'
import { AudioLineItemCtrl } from './audioLineItemCtrl.ts'

/** The players that are open, by what they play. */
const open = new Map<string, (status: PlayerStatus) => void>()
const rows: AudioLineItemCtrl[] = []
const showToast = vi.fn()

beforeEach(() => {
  forgetServices()
  showToast.mockClear()
  service(GeneralService).showToast = showToast
  Object.assign(audio, {
    open(source: string, tell: (status: PlayerStatus) => void) {
      open.set(source, tell)
      return {
        play: () => tell('running'),
        pause: () => tell('paused'),
        release: () => void open.delete(source),
        seekTo() {},
        getCurrentPosition: () => 3,
        getDuration: () => 1,
      }
    },
  })
})

afterEach(() => rows.splice(0).forEach((row) => row.end()))

function row(source?: string) {
  const made = new AudioLineItemCtrl(() => source, 12)
  rows.push(made)
  return made
}

it('plays one recording at a time, and begins anew after its end', async () => {
  const [one, other] = [row('http://a/one.m4a'), row('http://a/other.m4a')]
  expect(open.size).toBe(0)
  await one.playPause()
  await vi.waitUntil(() => one.progress === 0.25)
  await other.playPause()
  expect([one.state, other.state]).toEqual(['paused', 'playing'])
  open.get('http://a/other.m4a')!('stopped')
  expect(other).toMatchObject({ state: 'stopped', progress: 0 })
  await one.playPause()
  expect([one.state, other.state]).toEqual(['playing', 'stopped'])
  one.end()
  other.end()
  expect(open.size).toBe(0)
})

it('says so when there is nothing to hear, and can try again', async () => {
  const lost = row()
  await lost.playPause()
  expect(showToast).toHaveBeenLastCalledWith(t('AUDIO_FILE_UPLOAD_FAIL'))

  const far = row('http://a/one.m4a')
  await far.playPause()
  service(Environment).isOnline = () => false
  open.get('http://a/one.m4a')!('none')
  expect(showToast).toHaveBeenLastCalledWith(t('GENERIC_OFFLINE_ERROR'))
  expect([lost.state, far.state, open.size]).toEqual(['stopped', 'stopped', 0])
  await far.playPause()
  expect(far.state).toBe('playing')
})

it('does not try what was recorded on Android on an iPhone', async () => {
  service(Environment).isIos = () => true
  const alert = vi.spyOn(service(OverlayService).popup, 'alert').mockResolvedValue()
  const foreign = row('http://a/journal1.amr?until=1')
  await foreign.playPause()
  expect(alert).toHaveBeenCalledOnce()
  expect([foreign.state, open.size]).toEqual(['stopped', 0])
})
