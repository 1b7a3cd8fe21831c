import { expect, it } from 'vitest'
import { chooseTrap, type TrapKey } from './thinkingTraps.ts'
import { closestMark, markTime } from './voiceMarks.ts'

/** 20 seconds on 400 pixels. */
const pixel = 0.05
const mark = (tagTime: number, ...tags: string[]) => ({ tagTime, tags, positive: false })

it('makes a mark where its line begins, and never before the start', () => {
  expect(markTime(3, pixel)).toBeCloseTo(2.9)
  expect(markTime(0.05, pixel)).toBe(0)
})

it.each([
  ['the nearest within a finger', 5.3, 'second'],
  ['the earlier of two that are as near', 5, 'first'],
  ['none that is farther away', 6, undefined],
  ['none at the very start', 0, undefined],
])('finds %s', (_, time, found) => {
  const marks = [mark(0, 'start'), mark(4.75, 'first'), mark(5.25, 'second')]
  expect(closestMark(marks, time, pixel)?.tags[0]).toBe(found)
})

it('chooses some traps, or that the member is not sure', () => {
  let chosen: TrapKey[] = ['notsure']
  const tap = (key: TrapKey) => (chosen = chooseTrap(chosen, key)).join()
  expect(tap('judging')).toBe('judging')
  expect(tap('mind_reading')).toBe('judging,mind_reading')
  expect(tap('judging')).toBe('mind_reading')
  expect(tap('mind_reading')).toBe('notsure')
  tap('judging')
  expect(tap('notsure')).toBe('notsure')
  expect(tap('notsure')).toBe('notsure')
})
