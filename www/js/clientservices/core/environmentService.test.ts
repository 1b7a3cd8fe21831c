import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { forgetListeners, on } from '../../foundation/events.ts'
import { forgetServices, service } from '../../foundation/reactive.ts'
import { device } from '../../platform/device.ts'
import { lifecycle } from '../../platform/lifecycle.ts'
import { network } from '../../platform/network.ts'
import { plainStore } from '../../platform/plainStore.ts'
import { Environment } from './environmentService.ts'

const happened: string[] = []
let connection: string | undefined
let notice: (online: boolean, type?: string) => void
let resume: () => void

beforeEach(() => {
  vi.useFakeTimers()
  forgetServices()
  forgetListeners()
  plainStore.clear()
  happened.length = 0
  on('event:online', () => happened.push('online'))
  on('event:offline', () => happened.push('offline'))
  on('event:networkSwitched', () => happened.push('switched'))
  connection = 'wifi'
  device.info = { platform: 'ios', model: 'iPhone', version: '18.1', uuid: 'a', capacitor: '8' }
  Object.assign(network, {
    connectionType: () => Promise.resolve(connection),
    onChange: (listener: typeof notice) => (notice = listener),
  })
  Object.assign(lifecycle, { onResume: (listener: typeof resume) => (resume = listener) })
})
afterEach(() => vi.useRealTimers())

const pass = (milliseconds: number) => vi.advanceTimersByTimeAsync(milliseconds)

it('tells the network state once at the start, then each change that it finds or is told', async () => {
  const environment = service(Environment)
  await pass(300)
  expect(happened).toEqual(['online'])

  connection = 'none'
  await pass(900)
  expect(happened).toEqual(['online', 'offline'])
  expect(environment.isOnline()).toBe(false)

  notice(false, 'none')
  notice(true, 'wifi')
  notice(true, 'wifi')
  notice(true, 'cellular')
  expect(happened.slice(2)).toEqual(['online', 'switched'])
})

it('asks by itself only while the platform starts or wakes up', async () => {
  service(Environment)
  await pass(5100)
  connection = 'none'
  await pass(60_000)
  expect(happened).toEqual(['online'])

  resume()
  resume()
  await pass(300)
  expect(happened).toEqual(['online', 'offline'])
  await pass(5000)
  connection = 'wifi'
  await pass(60_000)
  expect(happened).toEqual(['online', 'offline'])
})

it('keeps its state where the platform tells nothing', async () => {
  connection = undefined
  const environment = service(Environment)
  await pass(10_000)
  expect(happened).toEqual([])
  expect(environment.isOnline()).toBe(true)
})

it('keeps a chosen environment across restarts and leaves nothing of the one before', () => {
  service(Environment).loadEnv('QA_SECURE_DEVICE')
  forgetServices()
  const environment = service(Environment)
  expect(environment.getEnvName()).toBe('QA_SECURE_DEVICE')
  expect(environment.simulatesSecureDevice()).toBe(true)

  environment.loadEnv('NOWHERE')
  expect(environment.getEnvName()).toBe('QA_SECURE_DEVICE')

  environment.loadEnv('PROD')
  expect(environment.simulatesSecureDevice()).toBeUndefined()
  expect(environment.isDevelopment()).toBe(false)

  environment.loadEnv('LOCAL')
  expect(plainStore.get('env')).toBeUndefined()
  expect(environment.serverURL).toContain('http://localhost')
})

it('drops a stored environment that no longer exists', () => {
  plainStore.set('env', 'GONE')
  expect(service(Environment).getEnvName()).toBe('LOCAL')
  expect(plainStore.get('env')).toBeUndefined()
})

it.each([
  ['12.4.1', 12],
  ['10', -1],
  ['', -1],
])('reads the system version "%s" as %i', (version, major) => {
  device.info!.version = version
  expect(service(Environment).getDeviceMajorVersion()).toBe(major)
})
