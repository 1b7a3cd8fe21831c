/*
 * Checks that values encrypted under a key kept in the page's database move to the key in the
 * phone's secure store, even when the move breaks off midway. Each simulated restart loads fresh
 * modules, while the database and the secrets carry over.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import { encrypt } from './textWork.ts'

vi.mock('./phone.ts', () => ({ onPhone: true }))

const secrets = new Map<string, string>()

/** The app's modules as after a restart, on a phone without a lock screen. */
async function startAgain() {
  const { database } = await import('./database.ts')
  vi.resetModules()
  // The same database object goes into the fresh modules, so stored data outlives the restart
  // while cached keys and the state of the move do not.
  vi.doMock('./database.ts', () => ({ database }))
  const { secureStores } = await import('./secureStore.ts')
  Object.assign(secureStores, {
    open: async () => ({
      get: async (key: string) => secrets.get(key),
      set: async (key: string, value: string) => void secrets.set(key, value),
    }),
  })
  return { database, ...(await import('./encryptedStore.ts')) }
}

beforeEach(() => secrets.clear())

it('encrypts anew what an earlier version wrote, also when the app ends half-way', async () => {
  const { database } = await startAgain()
  const former = await crypto.subtle.generateKey({ name: 'AES-GCM', length: 256 }, false, [
    'encrypt',
    'decrypt',
  ])
  await database.set('storage', former)
  for (const key of ['mood', 'note', 'thought'])
    await database.set(`tarnwick.${key}`, await encrypt(`my ${key}`, former))

  const write = database.set
  // One write gets through and the next fails: one value is under the new key, two under the
  // former, which must therefore still be there.
  const endsAfterOne = vi
    .spyOn(database, 'set')
    .mockImplementationOnce(write)
    .mockRejectedValue(new Error('The app has ended'))
  await expect((await startAgain()).encryptedStore.get('mood')).rejects.toThrow()
  endsAfterOne.mockRestore()

  const { encryptedStore } = await startAgain()
  const values = ['mood', 'note', 'thought'].map((key) => encryptedStore.get(key))
  expect(await Promise.all(values)).toEqual(['my mood', 'my note', 'my thought'])
  expect(await database.get('storage')).toBeUndefined()

  await encryptedStore.set('note', 'changed')
  expect(await (await startAgain()).encryptedStore.get('note')).toBe('changed')
})
