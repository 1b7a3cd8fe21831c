import lz from 'lz-string'
import { beforeEach, expect, it, vi } from 'vitest'
import { setErrorHandler } from '../../foundation/errors.ts'
import { forgetListeners, on } from '../../foundation/events.ts'
import { forgetServices, service } from '../../foundation/reactive.ts'
import { database } from '../../platform/database.ts'
import { device } from '../../platform/device.ts'
import { encryptedStore } from '../../platform/encryptedStore.ts'
import { lockScreen } from '../../platform/lockScreen.ts'
import { nativeStore } from '../../platform/nativeStore.ts'
import type { PlainKey } from '../../platform/plainKeys.ts'
import { plainStore } from '../../platform/plainStore.ts'
import { secureStores, type SecureStore } from '../../platform/secureStore.ts'
import { StorageService } from './storageService.ts'
import { TokenService } from './tokenService.ts'

/** The phone's secure stores by name. */
let phone: Record<string, Map<string, string>>
let happened: string[]

beforeEach(async () => {
  await encryptedStore.clear()
  phone = { tarnwick: new Map(), hollbrinFirstRun: new Map() }
  happened = []
  forgetListeners()
  plainStore.clear()
  on('event:initializedFromStorage', () => happened.push('initialized'))
  Object.assign(secureStores, { open: (name: string) => Promise.resolve(storeOver(phone[name]!)) })
  Object.assign(lockScreen, { isSecure: () => Promise.resolve(true) })
  Object.assign(nativeStore, { get: () => Promise.resolve(undefined), set: () => Promise.resolve() })
  device.info = { platform: 'ios', model: 'iPhone', version: '18.1', uuid: 'install 2', capacitor: '8' }
})

function storeOver(values: Map<string, string>): SecureStore {
  return {
    get: (key) => Promise.resolve(values.get(key)),
    set: (key, value) => Promise.resolve(void values.set(key, value)),
    remove: (key) => Promise.resolve(void values.delete(key)),
    clear: () => Promise.resolve(values.clear()),
  }
}

async function startApp() {
  forgetServices()
  const storage = service(StorageService)
  await storage.initialize()
  return storage
}

/** Everything that the browser holds but the key of the device. */
async function inPage() {
  const inDatabase = (await database.keys()).filter((key) => key !== 'storage')
  return [...plainStore.keys(), ...inDatabase]
}

const settled = () => new Promise((resolve) => setTimeout(resolve, 5))

const yes = () => Promise.resolve(true)
const no = () => Promise.resolve(false)
const fails = () => Promise.reject(new Error('broken'))
const missing = () => Promise.resolve(undefined)

it.each([
  ['iOS', 'ios', {}, no, 'secure'],
  ['Android with a lock screen', 'android', {}, yes, 'secure'],
  ['Android without one', 'android', {}, no, 'plain'],
  ['Android that cannot tell', 'android', {}, fails, 'plain'],
  ['a secure store that does not open', 'ios', { open: fails }, yes, 'plain'],
  ['a browser', undefined, { open: missing }, missing, 'plain'],
])('keeps values encrypted on %s', async (_, platform, stores, isSecure, where) => {
  if (platform) device.info!.platform = platform
  else device.info = undefined
  Object.assign(secureStores, stores)
  Object.assign(lockScreen, { isSecure })

  await (await startApp()).setItemAsync('note', 'a secret')
  expect(phone.tarnwick!.size).toBe(where === 'secure' ? 1 : 0)
  const inPage = await database.get('tarnwick.note')
  expect(inPage !== undefined).toBe(where !== 'secure')
  expect(new TextDecoder().decode(inPage as Uint8Array | undefined)).not.toContain('secret')
  expect(await (await startApp()).getItemAsync('note')).toBe('a secret')
})

it('compresses where the phone is new enough and reads every form back', async () => {
  const storage = await startApp()
  await storage.setItemAsync('new', 'one\u2028two')
  expect(phone.tarnwick!.get('new')).toMatch(/^lz64;/)
  expect(await storage.getItemAsync('new')).toBe('one two')

  device.info!.version = '11.4'
  await storage.setItemAsync('plain', 'one')
  expect(phone.tarnwick!.get('plain')).toBe('one')

  phone.tarnwick!.set('old', `lz;${lz.compressToUTF16('früher')}`)
  expect(await storage.getItemAsync('old')).toBe('früher')
  expect(await storage.getItemAsync('plain')).toBe('one')
  expect(await storage.getItemAsync('none')).toBeUndefined()
})

it('takes every call in its turn, however long encryption takes', async () => {
  Object.assign(secureStores, { open: missing })
  const storage = await startApp()
  storage.setItem('long', 'x'.repeat(100_000))
  storage.setItem('kept', 'before')
  const early = storage.getItemAsync('kept')
  storage.removeItem('long')
  const cleared = storage.clear()
  storage.setItem('kept', 'after')
  const late = storage.getItemAsync('kept')

  expect([await early, await cleared, await late]).toEqual(['before', undefined, 'after'])
  expect(await storage.getItemAsync('long')).toBeUndefined()
})

it('lets what the server does not have yet pass the other records', async () => {
  const store = storeOver(phone.tarnwick!)
  Object.assign(secureStores, { open: () => Promise.resolve({ ...store, set }) })
  const written: string[] = []
  async function set(key: string) {
    await new Promise((resolve) => setTimeout(resolve, 5))
    written.push(key)
  }
  const storage = await startApp()
  for (const key of ['habitData', 'audioContext', 'pathContext']) storage.setItem(key, 'large')
  await storage.setItemAsync('offlineActivities', 'new')
  expect(written.length).toBeLessThan(3)
  await storage.clear()
  expect(written).toHaveLength(4)
})

it('leaves nothing of a member behind when the lock screen was switched off meanwhile', async () => {
  device.info!.platform = 'android'
  await (await startApp()).setItemAsync('note', 'while locked')
  Object.assign(lockScreen, { isSecure: no })
  const storage = await startApp()
  expect(await storage.getItemAsync('note')).toBeUndefined()
  await storage.setItemAsync('note', 'while open')
  plainStore.set('env', 'QA')
  plainStore.set('skipped_home', '1')
  await storage.clear()
  expect(await inPage()).toEqual(['env'])

  await storage.setItemAsync('note', 'while open')
  Object.assign(lockScreen, { isSecure: yes })
  const locked = await startApp()
  expect(await locked.getItemAsync('note')).toBeUndefined()
  await locked.clear()
  expect(await inPage()).toEqual(['env'])
})

it('spares what a wipe is to leave', async () => {
  Object.assign(secureStores, { open: missing })
  const storage = await startApp()
  storage.setItem('token', 'secret')
  storage.setItem('unsent', 'a thought')
  await storage.clear((key) => key === 'unsent')
  expect(await storage.getItemAsync('token')).toBeUndefined()
  expect(await storage.getItemAsync('unsent')).toBe('a thought')
})

it('takes over what earlier versions kept in the plain store, as soon as there is room', async () => {
  Object.assign(secureStores, { open: missing })
  const storage = await startApp()
  await storage.setItemAsync('note', 'written long ago')
  const bytes = (await database.get('tarnwick.note')) as Uint8Array
  await database.remove(['tarnwick.note'])
  plainStore.set('tarnwick.note', btoa(String.fromCharCode(...bytes)))

  vi.spyOn(database, 'set').mockRejectedValueOnce(new DOMException('No room', 'QuotaExceededError'))
  for (const isMoved of [false, true]) {
    expect(await storage.getItemAsync('note')).toBe('written long ago')
    expect(plainStore.keys()).toHaveLength(isMoved ? 0 : 1)
  }
  expect(await storage.getItemAsync('note')).toBe('written long ago')

  plainStore.set('tarnwick.note', btoa(String.fromCharCode(...bytes)))
  await storage.clear()
  expect(await inPage()).toEqual([])
})

it('leaves alone what others write to the plain store right after a sign-out', async () => {
  Object.assign(secureStores, { open: missing })
  const storage = await startApp()
  plainStore.set('env', 'QA')
  storage.setItem('note', 'a secret')
  const cleared = storage.clear()
  plainStore.set('env', 'AT')
  await cleared
  expect(plainStore.keys().map((key) => [key, plainStore.get(key as PlainKey)])).toEqual([['env', 'AT']])
})

it('refuses to work before it is open', async () => {
  forgetServices()
  const storage = service(StorageService)
  const callback = vi.fn()
  storage.getItem('key', callback, callback)
  await expect(storage.getItemAsync('key')).rejects.toThrow()
  await expect(storage.setItemAsync('key', 'value')).rejects.toThrow()
  await expect(storage.clear()).rejects.toThrow()
  expect(callback).not.toHaveBeenCalled()
})

it('says that the start-up reads are done once the last reader has had its value', async () => {
  setErrorHandler((error) => happened.push((error as Error).message))
  const storage = await startApp()
  storage.trackInit()
  storage.onceInitialized(() => happened.push('waited'))
  storage.getItem('a', () => {
    throw new Error('reader broke')
  })
  void storage.getItemAsync('b').then(async () => {
    await Promise.resolve()
    happened.push('b read')
  })
  storage.stopTracking()
  storage.stopTracking()
  expect(happened).toEqual([])

  await settled()
  storage.onceInitialized(() => happened.push('at once'))
  storage.stopTracking()
  expect(happened).toEqual(['reader broke', 'b read', 'initialized', 'waited', 'at once'])
})

it.each([
  [4, 5, 'secret'],
  [5, 5, undefined],
])('starts after %i failed reads of the token and %i in all', async (failures, reads, token) => {
  phone.tarnwick!.set('token', 'secret')
  const store = storeOver(phone.tarnwick!)
  const get = vi.spyOn(store, 'get')
  for (let i = 0; i < failures; i++) get.mockImplementationOnce(fails)
  Object.assign(secureStores, { open: () => Promise.resolve(store) })
  const storage = await startApp()
  on('event:initializedFromStorage', () => happened.push(`after ${get.mock.calls.length} reads`))

  storage.trackInit()
  const loading = service(TokenService).initFromLocalStorage()
  storage.stopTracking()
  await loading
  expect(happened).toEqual([])
  await settled()

  expect(service(TokenService).getToken()).toBe(token)
  expect(happened).toEqual(['initialized', `after ${reads} reads`])
})

it('keeps the token for the next start until the session ends', async () => {
  await startApp()
  service(TokenService).update('secret')
  expect(service(TokenService).getToken()).toBe('secret')
  await settled()

  await startApp()
  await service(TokenService).initFromLocalStorage()
  expect(service(TokenService).getToken()).toBe('secret')
  service(TokenService).clear()
  expect(service(TokenService).hasToken()).toBe(false)
  await settled()
  expect(phone.tarnwick!.size).toBe(0)
})

it.each([
  ['a start after the first', 'ios', 'true', undefined, false],
  ['a fresh iPhone', 'ios', undefined, undefined, true],
  ['a reinstall on an iPhone', 'ios', undefined, 'install 1', true],
  ['an iPhone that lost the native marker', 'ios', undefined, 'install 2', false],
  ['a fresh Android phone', 'android', undefined, undefined, true],
  ['a browser', undefined, undefined, undefined, false],
])('tells whether this is the first run: %s', async (_, platform, native, install, first) => {
  if (platform) device.info!.platform = platform
  else device.info = undefined
  Object.assign(nativeStore, { get: () => Promise.resolve(native) })
  if (install) phone.hollbrinFirstRun!.set('firstRun', install)

  const storage = await startApp()
  expect(await storage.checkForFirstRun()).toBe(first)
  await storage.clear()
  storage.setFirstRun()
  await settled()
  expect(phone.hollbrinFirstRun!.get('firstRun')).toBe(platform === 'ios' ? 'install 2' : undefined)
})
