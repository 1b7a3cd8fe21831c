import { gzipSync } from 'node:zlib'
import { expect, type BrowserContext } from '@playwright/test'
import { yearsOfEntries } from './support/entries.ts'
import { newMember } from './support/server.ts'
import { atHome, leaveInStore, openWithSession } from './support/session.ts'
import { test } from './support/test.ts'

// What a start may load until Home can be used, compressed.
const MOST_FILES = 15
const MOST_KILOBYTES = 250

// `npm run measure` starts several times: the fastest one says how quick the app is, the others how busy the machine.
const STARTS = Number(process.env.STARTS ?? 1)

test('a start carries little until Home can be used, and years of entries hardly delay it', async ({
  page,
  request,
}) => {
  test.setTimeout(60_000 * (STARTS + 1))
  // The first start leaves on the phone what the later ones find.
  await openWithSession(page, await newMember())
  await atHome(page)
  await page.waitForLoadState('networkidle')

  const withoutEntries = await coldStarts(page.context(), '{}')
  const { scripts } = withoutEntries[0]!
  const files = await Promise.all(scripts.map(async (url) => (await request.get(url)).body()))
  const kilobytes = files.reduce((sum, file) => sum + gzipSync(file).length, 0) / 1024
  console.log(`A start loads ${scripts.length} scripts with ${kilobytes.toFixed(1)} KB`)
  expect(scripts.length).toBeLessThanOrEqual(MOST_FILES)
  expect(kilobytes).toBeLessThanOrEqual(MOST_KILOBYTES)

  const withEntries = await coldStarts(page.context(), yearsOfEntries(10))
  const least = (starts: Start[], what: 'time' | 'work') => Math.min(...starts.map((start) => start[what]))
  console.log(
    `Home after ${least(withoutEntries, 'time')} ms, after ${least(withEntries, 'time')} ms with ten years`,
  )
  // The work of the page's thread: unlike the time, it hardly depends on what else the machine does.
  expect(least(withEntries, 'work')).toBeLessThan(2 * least(withoutEntries, 'work'))
})

interface Start {
  /** Milliseconds from the opening of the page until Home can be used. */
  time: number
  /** How many of them the page's thread was at work. */
  work: number
  scripts: string[]
}

/** Each with a new page, nothing in the cache, and the processor slowed four times. */
async function coldStarts(context: BrowserContext, habitData: string) {
  const starts: Start[] = []
  while (starts.length < STARTS) {
    const page = await context.newPage()
    // A start with a network replaces them by the latest.
    await leaveInStore(page, { habitData })
    const session = await context.newCDPSession(page)
    await session.send('Network.enable')
    await session.send('Network.setCacheDisabled', { cacheDisabled: true })
    await session.send('Emulation.setCPUThrottlingRate', { rate: 4 })
    await session.send('Performance.enable', { timeDomain: 'threadTicks' })
    await page.addInitScript(noteWhenUsable)
    await page.goto('/')
    const usable = await page.waitForFunction(() => (window as { usable?: Omit<Start, 'work'> }).usable)
    const { metrics } = await session.send('Performance.getMetrics')
    const work = 1000 * metrics.find(({ name }) => name === 'TaskDuration')!.value
    starts.push({ ...(await usable.jsonValue())!, work })
    await page.close()
  }
  return starts
}

/** Looks from within the page, so that the time does not depend on when the test looks. */
function noteWhenUsable() {
  const look = () => {
    if (!document.querySelector('h1') || !document.querySelector('[role=tab]:enabled'))
      return void requestAnimationFrame(look)
    const loaded = performance.getEntriesByType('resource').map(({ name }) => name)
    const scripts = loaded.filter((name) => name.endsWith('.js'))
    Object.assign(window, { usable: { time: Math.round(performance.now()), scripts } })
  }
  look()
}
