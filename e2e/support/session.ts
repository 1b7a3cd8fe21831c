import { expect, type Page } from '@playwright/test'
import { decode } from '../../www/js/clientservices/core/storageEncoding.ts'
import type { MadeMember } from '../../server/testing/newMember.ts'
import { phoneOf } from './phone.ts'

/** Opens the app of a member who has signed in on an earlier day, and told today not to be asked for a mood. */
export async function openWithSession(
  page: Page,
  { session }: Pick<MadeMember, 'session'>,
  { asksForMood = false } = {},
) {
  if (!asksForMood) await page.addInitScript(() => (localStorage.skipped_home ??= new Date().toISOString()))
  phoneOf(page)?.preferences.set('firstRun', 'true')
  await leaveInStore(page, { token: session })
  await page.goto('/')
}

/** As if an earlier run of the app had stored these texts. */
export async function leaveInStore(page: Page, texts: Record<string, string>) {
  const phone = phoneOf(page)
  if (phone?.hasLockScreen) {
    for (const key in texts) phone.secrets.set(`capacitor-storage_tarnwick.${key}`, texts[key]!)
    return
  }
  // A page of the same origin without the app.
  await page.route('/empty', (route) => route.fulfill({ contentType: 'text/html', body: '' }))
  await page.goto('/empty')
  await page.evaluate(encryptInStore, texts)
}

/** Home greets the member by name, the browser stands there, too, and what the app has learnt is stored. */
export async function atHome(page: Page, name = 'Robin') {
  await expect(page.getByRole('heading', { name })).toBeVisible()
  await expect(page).toHaveURL(/\/home$/)
  await phoneOf(page)?.hasStored()
}

/** By the button of the account screen, wherever the member is. */
export async function signOut(page: Page) {
  await page.evaluate(() => void (location.hash = '/app/account'))
  await page.getByRole('button', { name: 'Sign out' }).click()
  await page.getByRole('alertdialog').getByRole('button', { name: 'Sign out' }).click()
}

/** The browser has all that a user context brings: the features come last. */
export async function hasStoredContext(page: Page) {
  const isStored = () =>
    new Promise<boolean>((resolve) => {
      const opening = indexedDB.open('tarnwick', 1)
      opening.onsuccess = () => {
        const records = opening.result.transaction('keys').objectStore('keys')
        const found = records.count('tarnwick.available_feature_flags')
        found.onsuccess = () => resolve(found.result > 0)
        opening.result.close()
      }
    })
  await expect.poll(() => page.evaluate(isStored)).toBe(true)
}

/** What the member has just written would come back after the end of the app. */
export async function hasStoredDraft(page: Page, words: string) {
  await expect.poll(async () => (await storedText(page, 'offlineDrafts')) ?? '').toContain(words)
}

async function storedText(page: Page, name: string) {
  const phone = phoneOf(page)
  return phone?.hasLockScreen
    ? decode(phone.secrets.get(`capacitor-storage_tarnwick.${name}`))
    : page.evaluate(decryptFromStore, name)
}

/** As if the member had been in another app. */
export async function leaveAndReturn(page: Page) {
  const phone = phoneOf(page)
  if (phone) {
    await phone.leaveApp()
    return phone.returnToApp()
  }
  for (const state of ['hidden', 'visible']) {
    await page.evaluate((state) => {
      Object.defineProperty(document, 'hidden', { value: state === 'hidden', configurable: true })
      document.dispatchEvent(new Event('visibilitychange'))
    }, state)
  }
}

/** For texts that are short enough not to be packed. */
async function decryptFromStore(name: string) {
  const database = await new Promise<IDBDatabase>((resolve) => {
    const opening = indexedDB.open('tarnwick', 1)
    opening.onsuccess = () => resolve(opening.result)
  })
  const records = database.transaction('keys').objectStore('keys')
  const [key, bytes] = await Promise.all(
    ['storage', `tarnwick.${name}`].map(
      (key) =>
        new Promise((resolve) => {
          const found = records.get(key)
          found.onsuccess = () => resolve(found.result)
        }),
    ),
  )
  database.close()
  if (!bytes) return undefined
  const [iv, sealed] = [(bytes as Uint8Array).slice(0, 12), (bytes as Uint8Array).slice(12)]
  return new TextDecoder().decode(
    await crypto.subtle.decrypt({ name: 'AES-GCM', iv }, key as CryptoKey, sealed),
  )
}

/** As the app does it: with a key that never leaves the browser, and long texts packed. */
async function encryptInStore(texts: Record<string, string>) {
  const database = await new Promise<IDBDatabase>((resolve) => {
    const opening = indexedDB.open('tarnwick', 1)
    opening.onupgradeneeded = () => opening.result.createObjectStore('keys')
    opening.onsuccess = () => resolve(opening.result)
  })
  const ask = <T>(question: (store: IDBObjectStore) => IDBRequest<T>) =>
    new Promise<T>((resolve) => {
      const transaction = database.transaction('keys', 'readwrite')
      const answer = question(transaction.objectStore('keys'))
      transaction.oncomplete = () => resolve(answer.result)
    })
  const fresh = await crypto.subtle.generateKey({ name: 'AES-GCM', length: 256 }, false, [
    'encrypt',
    'decrypt',
  ])
  const key = ((await ask((store) => store.get('storage'))) as CryptoKey | undefined) ?? fresh
  if (key === fresh) await ask((store) => store.put(fresh, 'storage'))
  for (const [name, text] of Object.entries(texts)) {
    const packed = new Blob([text]).stream().pipeThrough(new CompressionStream('gzip'))
    const iv = crypto.getRandomValues(new Uint8Array(12))
    const content = await new Response(packed).arrayBuffer()
    const sealed = await crypto.subtle.encrypt({ name: 'AES-GCM', iv }, key, content)
    const bytes = new Uint8Array(await new Blob([iv, sealed]).arrayBuffer())
    await ask((store) => store.put(bytes, `tarnwick.${name}`))
  }
  database.close()
}
