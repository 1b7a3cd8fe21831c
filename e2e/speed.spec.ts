import { gzipSync } from 'node:zlib'
import { expect, test, type Page } from '@playwright/test'
import { newMember } from './support/server.ts'
import { atHome, openWithSession } from './support/session.ts'

// What a start may load until Home can be used, compressed.
const MOST_FILES = 15
const MOST_KILOBYTES = 250

// `npm run measure` starts several times: the fastest one says how quick the app is, the others how busy the machine.
const STARTS = Number(process.env.STARTS ?? 1)

test('carries little until Home can be used', async ({ page, request }) => {
  test.setTimeout(30_000 * STARTS)
  await openWithSession(page, await newMember())
  await startIsOver(page)

  // Later starts, with what the first one has left on the phone.
  await page.addInitScript(noteWhenUsable)
  const session = await page.context().newCDPSession(page)
  await session.send('Emulation.setCPUThrottlingRate', { rate: 4 })
  const starts: Usable[] = []
  while (starts.length < STARTS) {
    await page.reload()
    await startIsOver(page)
    starts.push(await page.evaluate(() => (window as unknown as { usable: Usable }).usable))
  }

  const scripts = await Promise.all(starts[0]!.scripts.map(async (url) => (await request.get(url)).body()))
  const kilobytes = scripts.reduce((sum, script) => sum + gzipSync(script).length, 0) / 1024
  const fastest = Math.min(...starts.map(({ time }) => time))
  console.log(`Home after ${fastest.toFixed()} ms, ${scripts.length} scripts, ${kilobytes.toFixed(1)} KB`)
  expect(scripts.length).toBeLessThanOrEqual(MOST_FILES)
  expect(kilobytes).toBeLessThanOrEqual(MOST_KILOBYTES)
})

async function startIsOver(page: Page) {
  await atHome(page)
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
