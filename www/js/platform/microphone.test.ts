/*
 * Checks that microphone access is granted although the audio session still stands at playback:
 * the fake getUserMedia throws for as long as that type is set.
 */
import { afterEach, expect, it, vi } from 'vitest'
import { microphone } from './microphone.ts'

afterEach(() => vi.unstubAllGlobals())

it('is there at once after an exercise, under iOS too', async () => {
  const audioSession = { type: 'playback' }
  const getUserMedia = async () => {
    if (audioSession.type === 'playback') throw new DOMException('Not compatible', 'InvalidStateError')
    return { getTracks: () => [] }
  }
  vi.stubGlobal('navigator', { audioSession, mediaDevices: { getUserMedia } })
  expect(await microphone.requestAccess()).toBe('granted')
})
