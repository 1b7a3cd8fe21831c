// @vitest-environment jsdom
import { afterEach, expect, it, vi } from 'vitest'
import { toasts } from './toasts.ts'

afterEach(() => vi.useRealTimers())

it.each([
  [3, true, 2.85],
  [1, true, 2.5],
  [1, false, 5],
  [15, true, 8.25],
  [300, false, 20],
])('shows %i words for as long as a slow reader takes', (count, isShort, seconds) => {
  vi.useFakeTimers()
  toasts.show({ text: Array(count).fill('word').join(' '), isShort, position: 'top' })
  vi.advanceTimersByTime(seconds * 1000 - 1)
  expect(document.querySelector('.toast')).not.toBeNull()
  vi.advanceTimersByTime(1)
  expect(document.querySelector('.toast')).toBeNull()
})
