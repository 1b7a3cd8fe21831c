import { deviceKey } from './deviceKey.ts'
import { plainStore } from './plainStore.ts'
import type { SecureStore } from './secureStore.ts'

const PREFIX = 'tarnwick.'
const IV_LENGTH = 12

/** The plain store with every value encrypted: for phones without a lock screen, and for browsers. */
export const encryptedStore: SecureStore = {
  async get(key) {
    const stored = plainStore.get(PREFIX + key)
    return stored === undefined ? undefined : decrypt(stored)
  },
  async set(key, value) {
    if (!plainStore.set(PREFIX + key, await encrypt(value))) throw new Error('The store is full')
  },
  remove: async (key) => plainStore.remove(PREFIX + key),
  async clear(isSpared = () => false) {
    const keys = plainStore.keys().filter(isEncrypted)
    keys.filter((key) => !isSpared(key.slice(PREFIX.length))).forEach(plainStore.remove)
  },
}

/** Clears what others keep in the plain store directly. */
export function clearUnencrypted() {
  const keys = plainStore.keys().filter((key) => !isEncrypted(key))
  keys.forEach(plainStore.remove)
}

function isEncrypted(key: string) {
  return key.startsWith(PREFIX)
}

async function encrypt(text: string) {
  const iv = crypto.getRandomValues(new Uint8Array(IV_LENGTH))
  const sealed = await crypto.subtle.encrypt(
    { name: 'AES-GCM', iv },
    await deviceKey.get(),
    new TextEncoder().encode(text),
  )
  return toBase64(iv) + toBase64(new Uint8Array(sealed))
}

async function decrypt(stored: string) {
  const key = await deviceKey.get()
  try {
    const bytes = Uint8Array.from(atob(stored), (character) => character.charCodeAt(0))
    const [iv, sealed] = [bytes.subarray(0, IV_LENGTH), bytes.subarray(IV_LENGTH)]
    return new TextDecoder().decode(await crypto.subtle.decrypt({ name: 'AES-GCM', iv }, key, sealed))
  } catch (error) {
    // The browser has dropped the key it was written with: as good as never written.
    console.warn('A stored value cannot be decrypted any more', error)
    return undefined
  }
}

function toBase64(bytes: Uint8Array) {
  // Not spread into one call: long values have more bytes than a call takes arguments.
  let binary = ''
  for (const byte of bytes) binary += String.fromCharCode(byte)
  return btoa(binary)
}
