import { gzipSync } from 'node:zlib'
import { expect, test, type Page } from '@playwright/test'
import { newMember } from './support/server.ts'
import { openWithSession } from './support/session.ts'

// What a start may load until Home can be used. `npm run measure` shows where it stands.
const MOST_FILES = 15
const MOST_KILOBYTES = 100

test('carries little until Home can be used', async ({ page, request }) => {
  await openWithSession(page, await newMember())
  await startIsOver(page)

  // A later start, with what the first one has left on the phone.
  await page.addInitScript(noteWhenUsable)
  const session = await page.context().newCDPSession(page)
  await session.send('Emulation.setCPUThrottlingRate', { rate: 4 })
  await page.reload()
  await startIsOver(page)

  const { time, scripts } = await page.evaluate(() => (window as unknown as { usable: Usable }).usable)
  const files = await Promise.all(scripts.map(async (url) => (await request.get(url)).body()))
  const kilobytes = files.reduce((sum, file) => sum + gzipSync(file).length, 0) / 1024
  if (process.env.MEASURE)
    console.log(`${Math.round(time)} ms, ${files.length} scripts, ${kilobytes.toFixed(1)} KB compressed`)
  expect(files.length).toBeLessThanOrEqual(MOST_FILES)
  expect(kilobytes).toBeLessThanOrEqual(MOST_KILOBYTES)
})

async function startIsOver(page: Page) {
  await expect(page.getByRole('heading', { name: 'Robin' })).toBeVisible()
  await page.waitForLoadState('networkidle')
}

interface Usable {
  /** Milliseconds since the page was opened. */
  time: number
  scripts: string[]
}

/** Looks from within the page, so that the time does not depend on when the test looks. */
function noteWhenUsable() {
  const look = () => {
    if (!document.querySelector('h1') || !document.querySelector('[role=tab]:enabled'))
      return void requestAnimationFrame(look)
    const loaded = performance.getEntriesByType('resource').map(({ name }) => name)
    const usable: Usable = { time: performance.now(), scripts: loaded.filter((name) => name.endsWith('.js')) }
    Object.assign(window, { usable })
  }
  look()
}
