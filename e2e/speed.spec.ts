import { gzipSync } from 'node:zlib'
import { expect, test, type Page } from '@playwright/test'
import { newMember } from './support/server.ts'
import { openWithSession } from './support/session.ts'

// What a start may load until Home can be used. `npm run measure` shows where it stands.
const MOST_FILES = 15
const MOST_KILOBYTES = 100

test('carries little until Home can be used', async ({ page }) => {
  await openWithSession(page, await newMember())
  await homeIsUsable(page)
  await page.waitForLoadState('networkidle')

  // A later start, with what the first one has left on the phone.
  await page.addInitScript(noteWhenUsable)
  const session = await page.context().newCDPSession(page)
  await session.send('Emulation.setCPUThrottlingRate', { rate: 4 })
  const loaded = new Map<string, Promise<Buffer>>()
  page.on('response', (response) => {
    if (response.request().resourceType() === 'script') loaded.set(response.url(), response.body())
  })
  await page.reload()
  await homeIsUsable(page)
  const scripts = [...loaded.keys()]
  const time = await page.evaluate(() => (window as unknown as { usableAfter: number }).usableAfter)
  await page.waitForLoadState('networkidle')

  const sizes = await Promise.all(scripts.map(async (url) => gzipSync((await loaded.get(url))!).length))
  const kilobytes = sizes.reduce((sum, size) => sum + size, 0) / 1024
  const report = `${Math.round(time)} ms, ${scripts.length} scripts, ${kilobytes.toFixed(1)} KB compressed`
  test.info().annotations.push({ type: 'start', description: report })
  if (process.env.MEASURE) console.log(report)
  expect(scripts.length).toBeLessThanOrEqual(MOST_FILES)
  expect(kilobytes).toBeLessThanOrEqual(MOST_KILOBYTES)
})

async function homeIsUsable(page: Page) {
  await page.getByRole('heading', { name: 'Robin' }).waitFor()
  await expect(page.getByRole('tab', { name: 'Home' })).toBeEnabled()
}

/** In the page itself, so that the time does not depend on when the test looks. */
function noteWhenUsable() {
  const look = () => {
    const isUsable = document.querySelector('h1') && document.querySelector('[role=tab]:enabled')
    if (isUsable) Object.assign(window, { usableAfter: performance.now() })
    else requestAnimationFrame(look)
  }
  look()
}
