// @vitest-environment jsdom
import { expect, it, vi } from 'vitest'
import { messageApps } from './messageApps.ts'

/**
 * Hoisted because the mock factories below run before this module's own constants are set.
 */
const phone = vi.hoisted(() => ({ listeners: new Set<() => void>() }))
vi.mock('@capacitor/core', () => ({ Capacitor: { isNativePlatform: () => true } }))
vi.mock('@capacitor/browser', () => ({}))
vi.mock('@capacitor/app', () => ({
  App: {
    addListener: async (_event: 'pause', listener: () => void) => {
      phone.listeners.add(listener)
      // Removal really shrinks the set, so its size at the end shows whether a listener was left
      // behind.
      return { remove: async () => phone.listeners.delete(listener) }
    },
  },
}))

it.each([
  ['opens one, or asks which of several', true],
  ['has none', false],
])('tells whether a message can be written where the phone %s', async (_, isPaused) => {
  vi.useFakeTimers()
  const opened = vi.fn()
  vi.stubGlobal('location', { assign: opened })
  const hasOpened = messageApps.writeMail({ subject: 'A & B', body: 'Come\n\nalong' })
  expect(opened.mock.lastCall![0]).toBe('mailto:?subject=A%20%26%20B&body=Come%0A%0Aalong')
  // The pause stands for another app coming to the front; without it the answer must be false once
  // the faked two seconds have passed.
  if (isPaused) phone.listeners.forEach((tell) => tell())
  await vi.advanceTimersByTimeAsync(2000)
  expect([await hasOpened, phone.listeners.size]).toEqual([isPaused, 0])
})
