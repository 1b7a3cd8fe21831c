import lz from 'lz-string'

// What is done to texts on their way to and from a store. It also runs in a thread of its own: see `longTexts.ts`.

const IV_LENGTH = 12
/** From here on a text is worth packing: years of entries shrink to a tenth. */
const LONG = 20_000

export async function encrypt(text: string, key: CryptoKey): Promise<Uint8Array> {
  const iv = crypto.getRandomValues(new Uint8Array(IV_LENGTH))
  const sealed = await crypto.subtle.encrypt({ name: 'AES-GCM', iv }, key, await pack(text))
  const bytes = new Uint8Array(IV_LENGTH + sealed.byteLength)
  bytes.set(iv)
  bytes.set(new Uint8Array(sealed), IV_LENGTH)
  return bytes
}

export async function decrypt(bytes: Uint8Array<ArrayBuffer>, key: CryptoKey): Promise<string> {
  const [iv, sealed] = [bytes.subarray(0, IV_LENGTH), bytes.subarray(IV_LENGTH)]
  return unpack(new Uint8Array(await crypto.subtle.decrypt({ name: 'AES-GCM', iv }, key, sealed)))
}

export async function compress(text: string): Promise<string> {
  return lz.compressToBase64(text)
}

export async function decompress(compressed: string): Promise<string> {
  return lz.decompressFromBase64(compressed) ?? ''
}

function pack(text: string) {
  const isPacked = text.length >= LONG && 'CompressionStream' in globalThis
  return isPacked
    ? through(new CompressionStream('gzip'), text).arrayBuffer()
    : new TextEncoder().encode(text)
}

function unpack(bytes: Uint8Array<ArrayBuffer>) {
  // No text begins with these two.
  const isPacked = bytes[0] === 0x1f && bytes[1] === 0x8b
  return isPacked ? through(new DecompressionStream('gzip'), bytes).text() : new TextDecoder().decode(bytes)
}

const through = (stream: CompressionStream | DecompressionStream, content: BlobPart) =>
  new Response(new Blob([content]).stream().pipeThrough(stream))
