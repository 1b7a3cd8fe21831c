import { expect, type Page } from '@playwright/test'
import { newMember, server } from '../support/server.ts'
import { atHome, hasStoredContext, leaveInStore, openWithSession } from '../support/session.ts'
import { test } from '../support/test.ts'

const withoutServer = (page: Page) => page.route(`${server}/**`, (route) => route.abort())

test('opens Home whatever a stored record has become', async ({ page }) => {
  await openWithSession(page, await newMember())
  await atHome(page)
  await hasStoredContext(page)
  await withoutServer(page)
  const damaged = {
    userPreferences: '5',
    accountHabits: '[null]',
    feedContext: '{"feedItems":{}}',
    settings: '{',
  }
  for (const [key, text] of Object.entries(damaged)) {
    await leaveInStore(page, { [key]: text })
    await page.goto('/')
    await atHome(page)
  }
})

test('takes over what an earlier version has stored', async ({ page }) => {
  await openWithSession(page, await newMember())
  await atHome(page)
  await hasStoredContext(page)
  await withoutServer(page)
  await page.goto('/empty')
  await page.evaluate(moveToPlainStore)
  await page.goto('/')
  await atHome(page)
  expect(await page.evaluate(() => Object.keys(localStorage).join())).not.toContain('tarnwick')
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
  await expect(page.locator('.toast')).toContainText('This device is out of space')
  await atHome(page)
})

test('takes the key away from the records on a phone without a lock screen', async ({ page, phone }) => {
  phone.hasLockScreen = false
  await openWithSession(page, await newMember())
  await atHome(page)
  await hasStoredContext(page)
  await page.reload()
  await withoutServer(page)
  await atHome(page)
  expect([...phone.secrets.keys()].join()).toContain('tarnwickKey.storage')
  expect(await page.evaluate(keysInPage)).not.toContain('storage')
})

function keysInPage() {
  return new Promise<IDBValidKey[]>((resolve) => {
    const opening = indexedDB.open('tarnwick')
    opening.onsuccess = () => {
      const keys = opening.result.transaction('keys').objectStore('keys').getAllKeys()
      keys.onsuccess = () => resolve(keys.result)
    }
  })
}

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
        const binary = Array.from(record.value as Uint8Array, (byte) => String.fromCharCode(byte)).join('')
        localStorage.setItem(record.key as string, btoa(binary))
        record.delete()
      }
      record?.continue()
    }
  })
  database.close()
}
