/** An encryption key that belongs to this device: scripts can use it but never read it. */
export interface DeviceKey {
  get(): Promise<CryptoKey>
}

let key: Promise<CryptoKey> | undefined

export const deviceKey: DeviceKey = {
  get: () =>
    (key ??= load().catch((error: unknown) => {
      key = undefined
      throw error
    })),
}

async function load() {
  const fresh = await crypto.subtle.generateKey({ name: 'AES-GCM', length: 256 }, false, [
    'encrypt',
    'decrypt',
  ])
  // Where the page keeps no databases, the key lasts as long as the run.
  return globalThis.indexedDB ? keep(fresh) : fresh
}

/** Answers the key of earlier runs. Look-up and first write are one step, also for two open windows. */
function keep(fresh: CryptoKey) {
  return new Promise<CryptoKey>((resolve, reject) => {
    const opening = indexedDB.open('tarnwick', 1)
    opening.onupgradeneeded = () => opening.result.createObjectStore('keys')
    opening.onerror = () => reject(opening.error!)
    opening.onsuccess = () => {
      const transaction = opening.result.transaction('keys', 'readwrite')
      const keys = transaction.objectStore('keys')
      const found = keys.get('storage')
      let kept = fresh
      found.onsuccess = () => {
        if (found.result) kept = found.result as CryptoKey
        else keys.put(fresh, 'storage')
      }
      transaction.oncomplete = () => resolve(kept)
      transaction.onabort = () => reject(transaction.error!)
    }
  })
}
