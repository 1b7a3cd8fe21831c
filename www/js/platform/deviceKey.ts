import { database } from './database.ts'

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
  const kept = (await database.get(NAME)) as CryptoKey | undefined
  return kept ?? database.getOrSet(NAME, await generate())
}

function generate() {
  return crypto.subtle.generateKey({ name: 'AES-GCM', length: 256 }, false, ['encrypt', 'decrypt'])
}
