import { expect, it, vi } from 'vitest'
import { newPhone, signIn, startApp, switchNetwork } from '../../testing/runningApp.ts'
import { OfflineQueue } from './offlineQueue.ts'

it('sends together what waited, and then what came meanwhile', async () => {
  newPhone()
  await startApp()
  const sent: string[][] = []
  let answer = () => {}
  const queue = new OfflineQueue<string>({
    key: 'offlineActivities',
    about: (entry) => entry,
    together: true,
    send(entries) {
      sent.push(entries)
      return new Promise<void>((resolve) => (answer = resolve))
    },
    refused: () => {},
  })
  await switchNetwork(false)
  await signIn()
  expect(await Promise.all([queue.add('one'), queue.add('two')])).toEqual(['kept', 'kept'])

  await switchNetwork(true)
  await vi.waitUntil(() => sent.length === 1)
  const third = queue.add('three')
  answer()
  await vi.waitUntil(() => sent.length === 2)
  answer()
  expect(await third).toBe('delivered')
  expect(sent).toEqual([['one', 'two'], ['three']])
  expect(queue.entries).toEqual([])
})
