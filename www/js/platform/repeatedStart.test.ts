// @vitest-environment jsdom
import { expect, it, vi } from 'vitest'

/** The app starts and hears of these taps. Answers those that it follows. */
async function start(...taps: string[]) {
  vi.resetModules()
  const { isRepeatedStart } = await import('./repeatedStart.ts')
  return taps.filter((tap) => !isRepeatedStart(tap))
}

it('follows a tap once, however often the phone starts the app with it', async () => {
  expect(await start('reminder 1', 'push 2')).toEqual(['reminder 1', 'push 2'])
  expect(await start('reminder 1', 'push 3')).toEqual(['push 3'])
  expect(await start('reminder 1')).toEqual([])
  expect(await start('reminder 4')).toEqual(['reminder 4'])
})
