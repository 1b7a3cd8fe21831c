import { database } from './database.ts'
import { deviceKey, pageKey } from './deviceKey.ts'
import { onText } from './longTexts.ts'
import { onPhone } from './phone.ts'
import { isOfMember } from './plainKeys.ts'
import { plainStore } from './plainStore.ts'
import type { SecureStore } from './secureStore.ts'

const PREFIX = 'tarnwick.' as const

/** The page's database with every value encrypted: for phones without a lock screen, and for browsers. */
export const encryptedStore: SecureStore = {
  async get(key) {
    await underOneKey()
    // Side by side: the start waits for both.
    const [bytes, secret] = await Promise.all([read(key), deviceKey.get()])
    return bytes ? decrypt(bytes, secret) : undefined
  },
  async set(key, value) {
    await underOneKey()
    await database.set(PREFIX + key, await onText('encrypt', value, await deviceKey.get()))
    plainStore.remove(PREFIX + key)
  },
  async remove(key) {
    plainStore.remove(PREFIX + key)
    await database.remove([PREFIX + key])
  },
  async clear(isSpared = () => false) {
    const isOurs = (key: string) => key.startsWith(PREFIX) && !isSpared(key.slice(PREFIX.length))
    plainStore.keys().filter(isOurs).forEach(plainStore.remove)
    await database.remove((await database.keys()).filter(isOurs))
  },
}

/** Clears what the plain store holds of the member. */
export function clearUnencrypted() {
  const keys = plainStore.keys().filter((key) => !key.startsWith(PREFIX) && isOfMember(key))
  keys.forEach(plainStore.remove)
}

let change: Promise<void> | undefined

/**
 * On phones earlier versions kept the key beside the data. What they have written is encrypted anew before
 * anything is read or written, and their key goes last: where the app ends meanwhile, the next start goes on.
 */
async function underOneKey() {
  if (!onPhone) return
  change ??= leavePageKey().catch((error: unknown) => {
    change = undefined
    throw error
  })
  await change
}

async function leavePageKey() {
  const [former, secret] = await Promise.all([pageKey.get(), deviceKey.get()])
  if (!former || former === secret) return
  const keys = new Set([...plainStore.keys(), ...(await database.keys())])
  for (const key of [...keys].filter((key) => key.startsWith(PREFIX))) {
    const bytes = await read(key.slice(PREFIX.length))
    const value = bytes && (await onText('decrypt', bytes, former).catch(() => undefined))
    // Else it is under the new key already.
    if (value === undefined) continue
    await database.set(key, await onText('encrypt', value, secret))
    plainStore.remove(key)
  }
  await pageKey.remove()
}

async function read(key: string) {
  const bytes = (await takeOver(key)) ?? (await database.get(PREFIX + key))
  return bytes as Uint8Array<ArrayBuffer> | undefined
}

/** Earlier versions kept the values in the plain store, which is full after some five million characters. */
async function takeOver(key: string) {
  const stored = plainStore.get(`${PREFIX}${key}`)
  if (stored === undefined) return undefined
  const binary = atob(stored)
  const bytes = new Uint8Array(binary.length)
  for (let index = 0; index < binary.length; index++) bytes[index] = binary.charCodeAt(index)
  await database.set(PREFIX + key, bytes).then(
    () => plainStore.remove(PREFIX + key),
    // It stays where it is until there is room.
    () => {},
  )
  return bytes
}

async function decrypt(bytes: Uint8Array<ArrayBuffer>, secret: CryptoKey) {
  try {
    return await onText('decrypt', bytes, secret)
  } catch (error) {
    // The browser has dropped the key it was written with: as good as never written.
    console.warn('A stored value cannot be decrypted any more', error)
    return undefined
  }
}
