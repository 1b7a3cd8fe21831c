import { setAudioSession } from './audioSession.ts'

/** "blocked": only the phone's settings can change it. "missing": there is none, or something else uses it. */
export type DeviceAccess = 'granted' | 'denied' | 'blocked' | 'missing'

/** Asks the member where the phone wants it. One device at a time: a refusal would refuse both. */
export async function requestDeviceAccess(device: 'audio' | 'video'): Promise<DeviceAccess> {
  const start = Date.now()
  try {
    // The player that has just been left may still count as playing.
    setAudioSession('auto')
    const stream = await navigator.mediaDevices.getUserMedia({ [device]: true })
    stream.getTracks().forEach((track) => track.stop())
    return 'granted'
  } catch (error) {
    if ((error as Error).name !== 'NotAllowedError') return 'missing'
    // Nobody answers a question that fast: the phone has refused without asking.
    return Date.now() - start < 400 ? 'blocked' : 'denied'
  }
}
