import { beforeEach, expect, it, vi } from 'vitest'
import type { StateName } from '../../app.routes.ts'
import { AccountService } from '../../clientservices/account/accountService.ts'
import { BackgroundFilm } from '../../clientservices/media/backgroundFilm.ts'
import { DeviceSecurityService } from '../../clientservices/memberSession/deviceSecurityService.ts'
import { PasscodeLock } from '../../clientservices/memberSession/passcodeLock.ts'
import { RouterService } from '../../clientservices/shell/routerService.ts'
import { broadcast, forgetListeners } from '../../foundation/events.ts'
import { forgetServices, service } from '../../foundation/reactive.ts'
import { bgVideo } from '../../platform/bgVideo.ts'
import { FilmFollowUp } from './filmFollowUp.ts'
import { followVideoCalls } from './videoCallEvents.ts'

let isPlaying: boolean

beforeEach(() => {
  forgetServices()
  forgetListeners()
  isPlaying = false
  Object.assign(bgVideo, {
    play: () => (isPlaying = true),
    pause: () => (isPlaying = false),
    getVideoDuration: async () => 12,
  })
})

async function playsOn(name: StateName) {
  await service(RouterService).go(name)
  await Promise.resolve()
  return isPlaying
}

it('plays behind Home, rests behind other screens and during a video call', async () => {
  service(BackgroundFilm).playVideo(true)
  expect(isPlaying).toBe(false)
  new FilmFollowUp()
  followVideoCalls()
  expect(await playsOn('app.home')).toBe(true)
  expect(await playsOn('app.relax')).toBe(false)
  service(BackgroundFilm).playVideo(true)
  expect(await playsOn('app.relax-activityConfig')).toBe(true)
  expect(await playsOn('app.goals')).toBe(false)
  broadcast('event:twilio', { msgType: 'didConnectToRoom' })
  expect(await playsOn('app.home')).toBe(false)
  broadcast('event:twilio', { msgType: 'didDisconnectFromRoom', errorCode: 53001 })
  service(BackgroundFilm).playVideo()
  expect(isPlaying).toBe(true)
})

it('rests on Home until the passcode lock is open', async () => {
  service(AccountService).isLoggedIn = () => true
  new FilmFollowUp()
  let open = () => {}
  service(DeviceSecurityService).passcodeKept = new Promise((resolve) => (open = resolve))
  const isOpen = service(PasscodeLock).showPasscodeModal()
  expect(await playsOn('app.home')).toBe(false)
  open()
  await isOpen
  expect(isPlaying).toBe(true)
})

it('lets the phone lock itself after a minute where it holds health information', async () => {
  vi.useFakeTimers()
  service(AccountService).isPHI = () => true
  new FilmFollowUp()
  await playsOn('app.home')
  await vi.advanceTimersByTimeAsync(40_000)
  await playsOn('app.goals')
  expect(await playsOn('app.home')).toBe(true)
  await vi.advanceTimersByTimeAsync(59_000)
  expect(isPlaying).toBe(true)
  await vi.advanceTimersByTimeAsync(1000)
  expect(isPlaying).toBe(false)
  vi.useRealTimers()
})
