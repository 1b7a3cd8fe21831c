import { KeychainAccess, SecureStorage } from '@aparajita/capacitor-secure-storage'
import { Capacitor } from '@capacitor/core'
import { nativeStore } from './nativeStore.ts'
import { onPhone } from './phone.ts'

export interface SecureStore {
  get(key: string): Promise<string | undefined>
  set(key: string, value: string): Promise<void>
  remove(key: string): Promise<void>
  /** Removes what this store holds and nothing else; of that, all but the keys to be spared. */
  clear(isSpared?: (key: string) => boolean): Promise<void>
}

export interface SecureStores {
  /** The phone's encrypted store of that name; nothing where the platform has none. */
  open(name: string): Promise<SecureStore | undefined>
}

export const secureStores: SecureStores = {
  async open(name) {
    if (!onPhone) return undefined
    // The app also saves while it plays in the background of a locked phone. Nothing goes into backups.
    await SecureStorage.setDefaultKeychainAccess(KeychainAccess.afterFirstUnlockThisDeviceOnly)
    await (leaving ??= leaveBackups().catch(() => {}))
    const prefix = `${name}.`
    return {
      get: async (key) => (await SecureStorage.getItem(prefix + key)) ?? undefined,
      set: (key, value) => SecureStorage.setItem(prefix + key, value),
      remove: (key) => SecureStorage.removeItem(prefix + key),
      async clear(isSpared = () => false) {
        const keys = (await SecureStorage.keys()).filter((key) => key.startsWith(prefix))
        const removed = keys.filter((key) => !isSpared(key.slice(prefix.length)))
        await Promise.all(removed.map((key) => SecureStorage.removeItem(key)))
      },
    }
  },
}

let leaving: Promise<void> | undefined

/** What earlier versions have written goes into an iPhone's backups until it is written again. */
async function leaveBackups() {
  if (Capacitor.getPlatform() !== 'ios' || (await nativeStore.get('leftBackups'))) return
  for (const key of await SecureStorage.keys()) {
    const value = await SecureStorage.getItem(key)
    if (value !== null) await SecureStorage.setItem(key, value)
  }
  await nativeStore.set('leftBackups', 'true')
}
