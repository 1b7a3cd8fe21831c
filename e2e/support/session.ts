import { expect, type Page } from '@playwright/test'
import type { MadeMember } from '../../server/testing/newMember.ts'
import { phoneOf } from './phone.ts'

/** Opens the app of a member who has signed in on an earlier day. */
export async function openWithSession(page: Page, { session }: Pick<MadeMember, 'session'>) {
  const phone = phoneOf(page)
  if (phone) {
    phone.preferences.set('firstRun', 'true')
    phone.secrets.set('capacitor-storage_tarnwick.token', session)
  } else {
    // A page of the same origin without the app.
    await page.route('/empty', (route) => route.fulfill({ contentType: 'text/html', body: '' }))
    await page.goto('/empty')
    await page.evaluate(storeToken, session)
  }
  await page.goto('/')
}

/** Home greets the member by name, and what the app has learnt is stored. */
export async function atHome(page: Page, name = 'Robin') {
  await expect(page.getByRole('heading', { name })).toBeVisible()
  await phoneOf(page)?.hasStored()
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

/** As the app's own store does it: encrypted, with a key that never leaves the browser. */
async function storeToken(token: string) {
  const method = { name: 'AES-GCM', length: 256, iv: crypto.getRandomValues(new Uint8Array(12)) }
  const key = await crypto.subtle.generateKey(method, false, ['encrypt', 'decrypt'])
  await new Promise((resolve) => {
    const opening = indexedDB.open('tarnwick', 1)
    opening.onupgradeneeded = () => opening.result.createObjectStore('keys')
    opening.onsuccess = () => {
      const transaction = opening.result.transaction('keys', 'readwrite')
      transaction.objectStore('keys').put(key, 'storage')
      transaction.oncomplete = resolve
    }
  })
  const sealed = await crypto.subtle.encrypt(method, key, new TextEncoder().encode(token))
  const toBase64 = (bytes: Uint8Array) => btoa(String.fromCharCode(...bytes))
  localStorage.setItem('tarnwick.token', toBase64(method.iv) + toBase64(new Uint8Array(sealed)))
}
