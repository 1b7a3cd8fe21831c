import { database } from './database.ts'
import { onPhone } from './phone.ts'
import { secureStores, type SecureStore } from './secureStore.ts'

/** An encryption key that belongs to this device: scripts can use it but never read it. */
export interface DeviceKey {
  get(): Promise<CryptoKey>
}

const NAME = 'storage'
let key: Promise<CryptoKey> | undefined

export const deviceKey: DeviceKey = {
  get: () =>
    (key ??= load().catch((error: unknown) => {
      key = undefined
      throw error
    })),
}

async function load() {
  // Beside what it encrypts only where there is no better place.
  const store = onPhone ? await secureStores.open('tarnwickKey').catch(() => undefined) : undefined
  if (store) return fromBase64(await keptOrNew(store))
  return (await pageKey.get()) ?? database.getOrSet(NAME, await generate())
}

/** The one that lies in the page's database: a browser's, and on phones that of earlier versions. */
export const pageKey = {
  get: () => database.get(NAME) as Promise<CryptoKey | undefined>,
  remove: () => database.remove([NAME]),
}

async function keptOrNew(store: SecureStore) {
  const kept = await store.get(NAME).catch((error: { code?: string }) => {
    // Beyond repair, and with it all that it has encrypted. After any other failure it may still come.
    if (error.code !== 'invalidData') throw error
  })
  if (kept) return kept
  const made = btoa(String.fromCharCode(...crypto.getRandomValues(new Uint8Array(32))))
  await store.set(NAME, made)
  return made
}

function fromBase64(text: string) {
  const bytes = Uint8Array.from(atob(text), (letter) => letter.charCodeAt(0))
  return crypto.subtle.importKey('raw', bytes, 'AES-GCM', false, ['encrypt', 'decrypt'])
}

function generate() {
  return crypto.subtle.generateKey({ name: 'AES-GCM', length: 256 }, false, ['encrypt', 'decrypt'])
}
