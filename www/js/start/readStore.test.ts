import { beforeEach, expect, it, vi } from 'vitest'
import { PreferencesService } from '../clientservices/account/preferencesService.ts'
import { TokenService } from '../clientservices/core/tokenService.ts'
import { GoalsService } from '../clientservices/goals/goalsService.ts'
import { HabitsService } from '../clientservices/habits/habitsService.ts'
import { PathService } from '../clientservices/paths/pathService.ts'
import { setErrorHandler } from '../foundation/errors.ts'
import { service } from '../foundation/reactive.ts'
import { device } from '../platform/device.ts'
import { lockScreen } from '../platform/lockScreen.ts'
import { nativeStore } from '../platform/nativeStore.ts'
import { newPhone, securely, startApp } from '../testing/runningApp.ts'
import { dropOldForms } from './dropOldForms.ts'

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

it('starts with the rest when records have a wrong form, and tells nobody what is in them', async () => {
  marker = 'true'
  const reported: unknown[] = []
  setErrorHandler((error) => reported.push(error))
  const wrong = ['5', '"my secret"', '["my secret"]', '{"my secret"', '[null]']
  const keys = ['accountUser', 'userPreferences', 'connectionContext', 'pathContext', 'accountHabits']
  for (const text of wrong) {
    for (const key of keys) securely.set(key, text)
    securely.set('accountGoals', '[{"id":1}]')
    await startApp()
    expect(service(GoalsService).accountGoals, text).toEqual([{ id: 1 }])
    expect(service(PreferencesService).userPreferences, text).toEqual({})
    expect(service(PathService).pathContext, text).toEqual({ paths: [] })
    expect(service(HabitsService).accountHabits, text).toEqual([])
  }
  expect(reported.length).toBeGreaterThan(0)
  expect(reported.map(String).join()).not.toContain('secret')
})

it('drops each record once whose form a new version has changed, and nothing else', async () => {
  marker = 'true'
  await startApp()
  const keep = () => ['token', 'feedContext', 'pathContext'].forEach((key) => securely.set(key, '{}'))
  const left = async (...changes: string[][]) => {
    keep()
    await dropOldForms(changes)
    return [...securely.keys()].filter((key) => key !== 'recordsVersion')
  }
  expect(await left()).toEqual(['token', 'feedContext', 'pathContext'])
  expect(await left(['feedContext'])).toEqual(['token', 'pathContext'])
  expect(await left(['feedContext'])).toEqual(['token', 'pathContext', 'feedContext'])
  expect(await left(['feedContext'], ['pathContext'])).toEqual(['token', 'feedContext'])
})
