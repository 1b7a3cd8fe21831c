/*
 * Overlapping holds light the screen once and let it sleep only after both are released.
 */
import { expect, test, vi } from 'vitest'
import { keepAwake } from './keepAwake.ts'

const calls = vi.hoisted(() => [] as string[])
vi.mock('@capacitor-community/keep-awake', () => ({
  KeepAwake: {
    keepAwake: async () => void calls.push('lit'),
    allowSleep: async () => void calls.push('may sleep'),
  },
}))

test('stays lit from one screen to the next, and may sleep once both have let go', async () => {
  const first = keepAwake.hold()
  const second = keepAwake.hold()
  first()
  // Released twice, it counts once; otherwise the holders would fall from 2 to 0 here.
  first()
  await vi.waitFor(() => expect(calls).toEqual(['lit']))
  second()
  await vi.waitFor(() => expect(calls).toEqual(['lit', 'may sleep']))
})
