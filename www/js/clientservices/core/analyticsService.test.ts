import { beforeEach, expect, it, vi } from 'vitest'
import { forgetListeners } from '../../foundation/events.ts'
import { forgetServices, service } from '../../foundation/reactive.ts'
import { attribution, type Attribution } from '../../platform/attribution.ts'
import { messaging } from '../../platform/messaging.ts'
import { webAnalytics } from '../../platform/webAnalytics.ts'
import { AnalyticsService } from './analyticsService.ts'

const robin = { id: 1001, email: 'robin@example.org' }

beforeEach(() => {
  forgetServices()
  forgetListeners()
  vi.useFakeTimers()
  return () => {
    vi.useRealTimers()
    attribution.client = undefined
  }
})

it('counts nothing more once it is switched off, while messages go on', () => {
  const client = { start: vi.fn(), setUser: vi.fn(), showPage: vi.fn(), sendEvent: vi.fn() }
  const messages = {
    start: vi.fn(),
    setUser: vi.fn(),
    logEvent: vi.fn(),
    stop: vi.fn(),
    setPushToken: vi.fn(),
    flush: vi.fn(),
  }
  webAnalytics.client = client
  messaging.client = messages
  const analytics = service(AnalyticsService)
  analytics.eventTrack('too early', { category: 'start' })
  analytics.initialize('code', '1.0.0.0', '/home', 'key')
  analytics.eventTrack('logout', { category: 'passcode' })
  analytics.disable()
  analytics.pageTrack('/habits')
  analytics.setUser(robin)

  expect(client.showPage.mock.calls).toEqual([['/home']])
  expect(client.sendEvent.mock.calls).toEqual([[{ action: 'logout', category: 'passcode' }]])
  expect(client.setUser).not.toHaveBeenCalled()
  expect(messages.setUser).toHaveBeenCalledWith('1001', 'robin@example.org')
})

it('names a member to the outside services who was known before they ran', () => {
  const order: string[] = []
  const note = (step: string) => () => void order.push(step)
  const messages = {
    start: note('start'),
    setUser: note('setUser'),
    logEvent: note('LOGIN'),
    stop: () => {},
    setPushToken: () => {},
    flush: note('flush'),
  }
  messaging.client = messages
  const analytics = service(AnalyticsService)
  analytics.setUser(robin)
  analytics.initialize('code', '1.0.0.0', '/home', 'key')
  expect(order).toEqual(['start', 'setUser', 'LOGIN', 'flush'])
})

it('does not take the next member for one who has just signed out', () => {
  const forgetUser = vi.fn(async () => {})
  attribution.client = { forgetUser } as unknown as Attribution
  const analytics = service(AnalyticsService)
  const run = vi.fn()
  analytics.setUser(robin)
  analytics.forgetUser()
  expect(forgetUser).toHaveBeenCalledOnce()
  analytics.onceUserIdentitySet(run)
  vi.advanceTimersByTime(2000)
  expect(run).not.toHaveBeenCalled()

  analytics.setUser({ id: 1002, email: 'kim@example.org' })
  vi.advanceTimersByTime(1000)
  expect(run).toHaveBeenCalledTimes(1)
})
