import { BlobAddresses } from './blobAddresses.ts'
import { deviceKey } from './deviceKey.ts'
import { files, type Files } from './files.ts'

/** Before what is encrypted. No sound begins so. */
const SEALED = new TextEncoder().encode('sealed 1')
const IV_LENGTH = 12

const addresses = new BlobAddresses((path) => secretFiles.read(path))

/**
 * Files that nobody else is to read or hear: encrypted with the device's key, like the records. What earlier
 * versions have written in the clear can still be read.
 */
export const secretFiles: Pick<Files, 'write' | 'read' | 'address' | 'remove'> = {
  async write(path, content) {
    addresses.forget(path)
    return files.write(path, await encrypt(content))
  },
  async read(path) {
    const stored = await files.read(path)
    if (!stored || !(await isSealed(stored))) return stored
    // Rejects while the phone does not hand the key out: then the file is not lost.
    const key = await deviceKey.get()
    return decrypt(stored, key).catch((error: unknown) => {
      // The browser has dropped the key it was written with: as good as never written.
      console.warn('A stored file cannot be decrypted any more', error)
      return undefined
    })
  },
  address: (path) => addresses.get(path),
  remove(path) {
    addresses.forget(path)
    return files.remove(path)
  },
}

async function isSealed(stored: Blob) {
  const start = new Uint8Array(await stored.slice(0, SEALED.length).arrayBuffer())
  return start.length === SEALED.length && start.every((byte, index) => byte === SEALED[index])
}

/** Players want to know the type, which no file keeps. */
async function encrypt(content: Blob) {
  const type = new TextEncoder().encode(content.type)
  const whole = await new Blob([Uint8Array.of(type.length), type, content]).arrayBuffer()
  const iv = crypto.getRandomValues(new Uint8Array(IV_LENGTH))
  const secret = await crypto.subtle.encrypt({ name: 'AES-GCM', iv }, await deviceKey.get(), whole)
  return new Blob([SEALED, iv, secret])
}

async function decrypt(stored: Blob, key: CryptoKey) {
  const iv = await stored.slice(SEALED.length, SEALED.length + IV_LENGTH).arrayBuffer()
  const secret = await stored.slice(SEALED.length + IV_LENGTH).arrayBuffer()
  const whole = await crypto.subtle.decrypt({ name: 'AES-GCM', iv }, key, secret)
  const start = 1 + new Uint8Array(whole)[0]!
  const type = new TextDecoder().decode(whole.slice(1, start))
  return new Blob([whole.slice(start)], { type })
}
