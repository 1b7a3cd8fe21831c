import type { CameraPlugin, MediaResult } from '@capacitor/camera'
import type { HealthPlugin, HealthSample, Workout } from '@capgo/capacitor-health'
import type { MediaSessionPlugin, MetadataOptions } from '@capgo/capacitor-media-session'
import type { BrowserContext } from '@playwright/test'
import type { Phone } from '../phone.ts'
import type { Plugin } from './bridge.ts'

type Press = (details: { action: 'play' | 'pause' }) => void

/** What the lock screen shows while something plays. */
export class LockScreenCard {
  content: MetadataOptions = {}
  state = 'none'
  readonly buttons = new Map<string, Press>()

  press(action: 'play' | 'pause') {
    this.buttons.get(action)?.({ action })
  }
}

/** What the member has in the health store of an iPhone. */
export class HealthStore {
  /** What they answer when the app asks for it. */
  willAllow = true
  isAllowed = false
  samples: HealthSample[] = []
  workouts: Workout[] = []
}

export const mediaPlugins = (phone: Phone): Record<string, Plugin> => {
  const { card, health } = phone

  const MediaSession = {
    setMetadata: async (content) => void (card.content = content),
    setPlaybackState: async ({ playbackState }) => void (card.state = playbackState),
    async setActionHandler({ action }, press) {
      if (press) card.buttons.set(action, press as Press)
      else card.buttons.delete(action)
    },
  } satisfies Partial<MediaSessionPlugin>

  const picture = (): MediaResult => {
    if (!phone.picture) throw new Error('The user has cancelled.')
    return { type: 0, saved: false, webPath: phone.picture }
  }
  const Camera = {
    takePhoto: async () => picture(),
    chooseFromGallery: async () => ({ results: [picture()] }),
  } satisfies Partial<CameraPlugin>

  const within =
    ({ startDate = '', endDate = '' }) =>
    (entry: { startDate: string; endDate: string }) =>
      entry.endDate > startDate && entry.startDate < endDate
  const status = async () => ({
    readAuthorized: [],
    readDenied: [],
    writeAuthorized: health.isAllowed ? ['mindfulness' as const] : [],
    writeDenied: [],
  })
  const Health = {
    isAvailable: async () => ({ available: true }),
    checkAuthorization: status,
    requestAuthorization() {
      health.isAllowed = health.willAllow
      return status()
    },
    readSamples: async ({ dataType, ...range }) => ({
      samples: health.samples.filter((sample) => sample.dataType === dataType).filter(within(range)),
    }),
    queryWorkouts: async (range) => ({ workouts: health.workouts.filter(within(range)) }),
    async saveSample({ dataType, value, startDate = '', endDate = '' }) {
      health.samples.push({ dataType, value, unit: 'minute', startDate, endDate })
    },
  } satisfies Partial<HealthPlugin>

  // On iPhones the page itself shows the card.
  return phone.platform === 'ios' ? { Camera, Health } : { Camera, MediaSession }
}

/** The system asks once for the microphone and once for the camera; the member always agrees. */
export async function askForDevices(context: BrowserContext, phone: Phone) {
  const allowed = new Set<string>()
  await context.exposeFunction('askForDevices', async (devices: string[]) => {
    const isNew = devices.some((device) => !allowed.has(device))
    devices.forEach((device) => allowed.add(device))
    if (isNew) await phone.showDialog()
  })
  await context.addInitScript(() => {
    const { mediaDevices } = navigator
    const open = mediaDevices.getUserMedia.bind(mediaDevices)
    const { askForDevices } = window as unknown as { askForDevices(devices: string[]): Promise<void> }
    mediaDevices.getUserMedia = async (wanted) => {
      await askForDevices(Object.keys(wanted ?? {}))
      return open(wanted)
    }
  })
}
