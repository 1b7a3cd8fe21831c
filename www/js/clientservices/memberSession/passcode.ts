// Ten thousand codes fall to any amount of work. What guards the record is the encryption of the store; the
// digest sees to it that a member's favourite four digits stand nowhere, and leaves the lock quick.
const ROUNDS = 100_000

/** The code as the device keeps it: a salt and a digest, from which it cannot be read. */
export async function digestPasscode(code: string, salt = toHex(crypto.getRandomValues(new Uint8Array(16)))) {
  const encode = (text: string) => new TextEncoder().encode(text)
  const key = await crypto.subtle.importKey('raw', encode(code), 'PBKDF2', false, ['deriveBits'])
  const method = { name: 'PBKDF2', hash: 'SHA-256', salt: encode(salt), iterations: ROUNDS }
  return `${salt}:${toHex(new Uint8Array(await crypto.subtle.deriveBits(method, key, 256)))}`
}

export async function isSamePasscode(code: string, digest: string) {
  return (await digestPasscode(code, digest.split(':')[0])) === digest
}

function toHex(bytes: Uint8Array) {
  return Array.from(bytes, (byte) => byte.toString(16).padStart(2, '0')).join('')
}
