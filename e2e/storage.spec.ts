/*
 * Checks that the app still reaches Home when its stored records are damaged, lie where they used
 * to, or cannot be written. Each test changes the browser's storage behind the app's back and then
 * starts the app anew. Where the stored content itself is tested, the server is cut off first, so
 * that no fresh answer can stand in for it.
 */
import { expect, type Page } from '@playwright/test'
import { newMember, server } from './support/server.ts'
import { atHome, leaveInStore, openWithSession } from './support/session.ts'
import { test } from './support/test.ts'

const withoutServer = (page: Page) => page.route(`${server}/**`, (route) => route.abort())

test('opens Home whatever one stored record has become', async ({ page }) => {
  await openWithSession(page, await newMember())
  await atHome(page)
  await withoutServer(page)
  // All three are valid JSON of a wrong shape: a number, a list holding null, an object with a
  // strange key. Parsing succeeds, so the trouble comes only when a record is used.
  for (const text of ['5', '[null]', '{"a":null}']) {
    await leaveInStore(page, {
      userPreferences: text,
      accountHabits: text,
      feedContext: text,
      meditations: text,
    })
    await page.goto('/')
    await atHome(page)
  }
})

test('takes over what an earlier version has stored', async ({ page }) => {
  await openWithSession(page, await newMember())
  await atHome(page)
  await page.waitForLoadState('networkidle')
  await withoutServer(page)
  await page.goto('/empty')
  await page.evaluate(moveToPlainStore)
  await page.goto('/')
  await atHome(page)
  expect(await page.evaluate(() => Object.keys(localStorage).join())).not.toContain('tarnwick')
  // The first start has emptied the plain store, so this one must find the records in their new
  // place.
  await page.reload()
  await atHome(page)
})

test('tells the member when nothing more fits, and goes on', async ({ page }) => {
  await leaveInStore(page, { token: (await newMember()).session })
  await page.addInitScript(() => {
    IDBObjectStore.prototype.put = () => {
      throw new DOMException('No room', 'QuotaExceededError')
    }
  })
  await page.goto('/')
  await expect(page.getByText('There is no room left on this device')).toBeVisible()
  await atHome(page)
})

/** Where the encrypted records stood at first, as texts. */
async function moveToPlainStore() {
  const database = await new Promise<IDBDatabase>((resolve) => {
    const opening = indexedDB.open('tarnwick')
    opening.onsuccess = () => resolve(opening.result)
  })
  await new Promise((resolve) => {
    const transaction = database.transaction('keys', 'readwrite')
    transaction.oncomplete = resolve
    const records = transaction.objectStore('keys').openCursor()
    records.onsuccess = () => {
      const record = records.result
      if (record && record.key !== 'storage') {
        // One character for each byte, because `btoa` accepts no character above 255.
        const binary = Array.from(record.value as Uint8Array, (byte) => String.fromCharCode(byte)).join('')
        localStorage.setItem(record.key as string, btoa(binary))
        record.delete()
      }
      // After the last record the cursor is null, nothing more is asked for, and the transaction
      // completes.
      record?.continue()
    }
  })
  database.close()
}
