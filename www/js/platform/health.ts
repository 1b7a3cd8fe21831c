import { Capacitor } from '@capacitor/core'
import type { HealthDataType, HealthPlugin } from '@capgo/capacitor-health'
import { reportCaught } from '../foundation/errors.ts'
import { nativeStore } from './nativeStore.ts'

export interface HealthSpan {
  start: Date
  end: Date
}

/** "undetermined": the member was not asked yet. "missing": there is no health data here. */
export type HealthAccess = 'undetermined' | 'denied' | 'granted' | 'missing'

/**
 * The member's health data, which only iPhones share with the app. They do not tell whether it may be read:
 * without permission there is nothing to read. All lists begin with the earliest.
 */
export interface Health {
  /** Whether mindful sessions can be saved. */
  access(): Promise<HealthAccess>
  /** Asks for all that is read and saved here. */
  requestAccess(): Promise<HealthAccess>
  /** Without the time awake in bed. */
  sleep(from: Date, to: Date): Promise<HealthSpan[]>
  mindfulSessions(from: Date, to: Date): Promise<HealthSpan[]>
  caffeine(from: Date, to: Date): Promise<(HealthSpan & { milligrams: number })[]>
  /** The seconds leave out pauses. */
  workouts(from: Date, to: Date): Promise<(HealthSpan & { seconds: number })[]>
  /** One that has just ended. Answers whether it is saved. */
  saveMindfulSession(seconds: number): Promise<boolean>
}

const types = { read: ['sleep', 'mindfulness', 'workouts'], write: ['mindfulness'] } satisfies {
  [access: string]: HealthDataType[]
}
const ASKED = 'healthAsked'

export const health: Health = {
  access: () =>
    ask('missing', async (plugin) => {
      if (!(await plugin.isAvailable()).available) return 'missing'
      if ((await plugin.checkAuthorization({ write: types.write })).writeAuthorized.length) return 'granted'
      return (await nativeStore.get(ASKED)) ? 'denied' : 'undetermined'
    }),
  async requestAccess() {
    const before = await health.access()
    if (before === 'missing') return before
    return ask('denied', async (plugin) => {
      await plugin.requestAuthorization(types)
      await nativeStore.set(ASKED, 'true')
      return health.access()
    })
  },
  async sleep(from, to) {
    const samples = await read('sleep', from, to)
    return samples.filter(({ sleepState }) => sleepState !== 'awake' && sleepState !== 'inBed').map(toSpan)
  },
  mindfulSessions: async (from, to) => (await read('mindfulness', from, to)).map(toSpan),
  // The plugin does not know it yet.
  caffeine: async () => [],
  workouts: (from, to) =>
    ask([], async (plugin) => {
      const { workouts } = await plugin.queryWorkouts(range(from, to))
      return workouts.map((workout) => ({ ...toSpan(workout), seconds: workout.duration }))
    }),
  saveMindfulSession: (seconds) =>
    ask(false, async (plugin) => {
      const [start, end] = [new Date(Date.now() - seconds * 1000), new Date()]
      await plugin.saveSample({ dataType: 'mindfulness', value: seconds / 60, ...range(start, end) })
      return true
    }),
}

const read = (dataType: HealthDataType, from: Date, to: Date) =>
  ask([], async (plugin) => (await plugin.readSamples({ dataType, ...range(from, to) })).samples)

async function ask<Answer>(otherwise: Answer, question: (plugin: HealthPlugin) => Promise<Answer>) {
  if (Capacitor.getPlatform() !== 'ios') return otherwise
  try {
    const { Health } = await import('@capgo/capacitor-health')
    return await question(Health)
  } catch (error) {
    reportCaught(error, 'The health data gives no answer')
    return otherwise
  }
}

const range = (from: Date, to: Date) => ({
  startDate: from.toISOString(),
  endDate: to.toISOString(),
  ascending: true,
  limit: 1000,
})

const toSpan = ({ startDate, endDate }: { startDate: string; endDate: string }) => ({
  start: new Date(startDate),
  end: new Date(endDate),
})
