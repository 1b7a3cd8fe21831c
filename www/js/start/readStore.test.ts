import { beforeEach, expect, it, vi } from 'vitest'
import { TokenService } from '../clientservices/core/tokenService.ts'
import { service } from '../foundation/reactive.ts'
import { device } from '../platform/device.ts'
import { lockScreen } from '../platform/lockScreen.ts'
import { nativeStore } from '../platform/nativeStore.ts'
import { newPhone, securely, startApp } from '../testing/runningApp.ts'

/** The phone's own small store, which goes when the app is deleted. */
let marker: string | undefined

beforeEach(() => {
  newPhone()
  marker = undefined
  device.info = { platform: 'android', model: 'Pixel', version: '15.0', uuid: 'a', capacitor: '8' }
  Object.assign(lockScreen, { isSecure: async () => true })
  Object.assign(nativeStore, { get: async () => marker, set: async () => void (marker = 'true') })
  securely.set('token', 'of an earlier install')
})

it('wipes what an earlier install has left, and starts signed out', async () => {
  await startApp()
  expect(service(TokenService).hasToken()).toBe(false)
  expect([securely.size, marker]).toEqual([0, 'true'])

  securely.set('token', 'of this install')
  await startApp()
  expect(service(TokenService).hasToken()).toBe(true)
})

it('tries again at the next start when the wipe fails', async () => {
  vi.spyOn(securely, 'clear').mockImplementationOnce(() => {
    throw new Error('The store is busy')
  })
  await startApp()
  expect(service(TokenService).hasToken()).toBe(false)
  expect(marker).toBeUndefined()

  await startApp()
  expect([securely.size, marker]).toEqual([0, 'true'])
})

it('takes a phone that cannot tell for a new one', async () => {
  Object.assign(nativeStore, { get: () => Promise.reject(new Error('No store')) })
  await startApp()
  expect(securely.size).toBe(0)
})
