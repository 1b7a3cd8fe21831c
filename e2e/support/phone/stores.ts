import type { PreferencesPlugin } from '@capacitor/preferences'
import type { Phone } from '../phone.ts'

interface Item {
  prefixedKey: string
  data: string
}

export const storePlugins = ({ secrets, preferences }: Phone) => ({
  // The native half of the plugin, which its own script calls.
  SecureStorage: {
    setSynchronizeKeychain() {},
    internalGetItem: ({ prefixedKey }: Item) => ({ data: secrets.get(prefixedKey) ?? null }),
    internalSetItem: ({ prefixedKey, data }: Item) => void secrets.set(prefixedKey, data),
    internalRemoveItem: ({ prefixedKey }: Item) => ({ success: secrets.delete(prefixedKey) }),
    internalGetPrefixedKeys: ({ prefix }: { prefix: string }) => ({
      keys: [...secrets.keys()].filter((key) => key.startsWith(prefix)),
    }),
  },
  Preferences: {
    get: async ({ key }) => ({ value: preferences.get(key) ?? null }),
    set: async ({ key, value }) => void preferences.set(key, value),
    remove: async ({ key }) => void preferences.delete(key),
  } satisfies Partial<PreferencesPlugin>,
})
