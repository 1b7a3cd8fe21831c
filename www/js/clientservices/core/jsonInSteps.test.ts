import { expect, it, vi } from 'vitest'
import { reactive } from 'vue'
import { jsonInSteps } from './jsonInSteps.ts'

const always = () => true

it.each([
  [{ list: [1, undefined, null], none: undefined, 'a "name"': { text: 'früh\n' } }],
  [[{ id: 1 }, undefined, 'two']],
  [{}],
  [[]],
  [null],
  [undefined],
  [268435455],
  [new Date(0)],
])('writes %j at once, as everybody writes it', (record) => {
  const done = vi.fn()
  jsonInSteps(record && typeof record === 'object' ? reactive(record) : record, always, done)
  expect(done).toHaveBeenCalledExactlyOnceWith(JSON.stringify(record ?? null))
})

it('takes a pause within a long record, and stops when a newer text is on its way', async () => {
  const days = Array.from({ length: 100 }, (_, day) => [`day ${day}`, 'x'.repeat(10_000)])
  const record = Object.fromEntries(days) as Record<string, string>
  const [done, dropped] = [vi.fn(), vi.fn()]
  let isWanted = true
  jsonInSteps(record, always, done)
  jsonInSteps(record, () => isWanted, dropped)
  expect(done).not.toHaveBeenCalled()
  isWanted = false
  await vi.waitUntil(() => done.mock.calls.length)
  expect(done).toHaveBeenCalledWith(JSON.stringify(record))
  expect(dropped).not.toHaveBeenCalled()
})
