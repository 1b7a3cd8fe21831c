import lz from 'lz-string'

// What is done to texts on their way to and from a store. It also runs in a thread of its own: see `longTexts.ts`.

const IV_LENGTH = 12

export async function encrypt(text: string, key: CryptoKey): Promise<Uint8Array> {
  const iv = crypto.getRandomValues(new Uint8Array(IV_LENGTH))
  const sealed = await crypto.subtle.encrypt({ name: 'AES-GCM', iv }, key, new TextEncoder().encode(text))
  const bytes = new Uint8Array(IV_LENGTH + sealed.byteLength)
  bytes.set(iv)
  bytes.set(new Uint8Array(sealed), IV_LENGTH)
  return bytes
}

export async function decrypt(bytes: Uint8Array<ArrayBuffer>, key: CryptoKey): Promise<string> {
  const [iv, sealed] = [bytes.subarray(0, IV_LENGTH), bytes.subarray(IV_LENGTH)]
  return new TextDecoder().decode(await crypto.subtle.decrypt({ name: 'AES-GCM', iv }, key, sealed))
}

export async function compress(text: string): Promise<string> {
  return lz.compressToBase64(text)
}

export async function decompress(compressed: string): Promise<string> {
  return lz.decompressFromBase64(compressed) ?? ''
}
