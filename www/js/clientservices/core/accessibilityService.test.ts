import { beforeEach, expect, it, vi } from 'vitest'
import { forgetListeners, on } from '../../foundation/events.ts'
import { forgetServices, service } from '../../foundation/reactive.ts'
import { screenReader } from '../../platform/screenReader.ts'
import { textSize } from '../../platform/textSize.ts'
import { AccessibilityService } from './accessibilityService.ts'

beforeEach(() => {
  forgetServices()
  forgetListeners()
})

it('tells once that the state is known, and then of each change', async () => {
  const listeners: ((isRunning: boolean) => void)[] = []
  Object.assign(screenReader, {
    isRunning: async () => true,
    onChange: (listener: (isRunning: boolean) => void) => listeners.push(listener),
  })
  const accessibility = service(AccessibilityService)
  const early = vi.fn()
  const changes: boolean[] = []
  accessibility.onceInitialized(early)
  on('event:screenReaderStatusChanged', ({ isScreenReaderRunning }) => changes.push(isScreenReaderRunning))

  await accessibility.initialize()
  await accessibility.initialize()
  for (const isRunning of [true, false, false, true]) for (const listener of listeners) listener(isRunning)

  expect(early).toHaveBeenCalledOnce()
  expect(changes).toEqual([false, true])
  expect(accessibility.usingScreenReader).toBe(true)
})

it('sizes the texts by what the system prefers', async () => {
  const zooms = [80, 106, 107, 144, 145, 174, 175, 250, undefined]
  const indexes = []
  for (const zoom of zooms) {
    textSize.preferredZoom = async () => zoom
    indexes.push((await service(AccessibilityService).getCurrentTextSizeBucket()).index)
  }
  expect(indexes).toEqual([0, 0, 1, 3, 4, 4, 5, 5, 5])
})
