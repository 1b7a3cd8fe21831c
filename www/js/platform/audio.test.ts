import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { audio } from './audio.ts'

/** As on an iPhone: its volume stays as it is, so what sounds in the background goes through a context. */
class PhoneAudio {
  paused = true
  get volume() {
    return 1
  }
  set volume(_) {}
  play() {
    this.paused = false
    return Promise.resolve()
  }
  pause() {
    this.paused = true
  }
  load() {}
  removeAttribute() {}
}

const gains: { gain: { value: number }; connect: () => void }[] = []
let isRunning = false

class PhoneContext {
  createGain() {
    const amplifier = { gain: { value: 1 }, connect: () => {} }
    gains.push(amplifier)
    return amplifier
  }
  createMediaElementSource = () => ({ connect: (next: unknown) => next })
  resume = () => void (isRunning = true)
  suspend = () => void (isRunning = false)
}

beforeEach(() => {
  vi.useFakeTimers()
  vi.stubGlobal('Audio', PhoneAudio)
  vi.stubGlobal('AudioContext', PhoneContext)
  vi.stubGlobal('document', new EventTarget())
})
afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

test('a sound in the background fades away when it is released, and then costs no power', () => {
  const rain = audio.open('rain.ogg')!
  rain.setVolume(0.4)
  rain.play({ numberOfLoops: 99 })
  expect(gains[0]!.gain.value).toBe(0.4)
  expect(isRunning).toBe(true)

  rain.release()
  vi.advanceTimersByTime(400)
  expect(gains[0]!.gain.value).toBeCloseTo(0.2, 1)
  expect(isRunning).toBe(true)
  vi.advanceTimersByTime(500)
  expect(isRunning).toBe(false)

  document.dispatchEvent(new Event('visibilitychange'))
  expect(isRunning).toBe(false)
})

test('what the browser begins only with a tap counts as paused, so that it can be tapped', async () => {
  const statuses: string[] = []
  const voice = audio.open('voice.mp3', (status) => statuses.push(status))!
  const refusal = new DOMException('No tap', 'NotAllowedError')
  vi.spyOn(PhoneAudio.prototype, 'play').mockRejectedValueOnce(refusal)
  voice.play()
  await vi.waitFor(() => expect(statuses).toEqual(['starting', 'paused']))
})
