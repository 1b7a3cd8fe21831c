import { gzipSync } from 'node:zlib'
import { expect, type BrowserContext } from '@playwright/test'
import { yearsOfEntries } from '../support/entries.ts'
import { newMember, server } from '../support/server.ts'
import { atHome, hasStoredContext, leaveInStore, openWithSession } from '../support/session.ts'
import { test } from '../support/test.ts'

// What a start may load until Home's first card stands, compressed.
const MOST_FILES = 5
const MOST_KILOBYTES = 180

// `npm run measure` starts several times: the fastest one says how quick the app is, the others how busy the machine.
const STARTS = Number(process.env.STARTS ?? 1)

test('a start carries little until Home’s first card stands, and years of entries hardly delay it', async ({
  page,
  request,
}) => {
  test.setTimeout(60_000 * (STARTS + 1))
  // The first start leaves on the phone what the later ones find.
  await openWithSession(page, await newMember())
  await atHome(page)
  await hasStoredContext(page)

  // However long a member has been there, the app keeps the entries of one year on the phone; once it kept them all.
  const starts = { 0: [], 1: [], 10: [] } as Record<0 | 1 | 10, Start[]>
  const years = [0, 1, 10] as const
  for (let round = 0; round < STARTS; round++) {
    // In turn: the machine is busier at times.
    for (const each of years) starts[each].push(await coldStart(page.context(), yearsOfEntries(each)))
  }
  const least = (what: 'time' | 'firstCard' | 'work') =>
    years.map((each) => Math.min(...starts[each].map((start) => start[what])))
  const [atFirst, later, once] = least('time')
  console.log(
    `Home after ${atFirst} ms for a new member, ${later} ms after years, ${once} ms with ten years stored`,
  )

  const [cardAtFirst, cardLater, cardOnce] = least('firstCard')
  console.log(`The first card after ${cardAtFirst}, ${cardLater} and ${cardOnce} ms`)

  const { scripts } = starts[0][0]!
  const files = await Promise.all(scripts.map(async (url) => (await request.get(url)).body()))
  const kilobytes = files.reduce((sum, file) => sum + gzipSync(file).length, 0) / 1024
  console.log(`Until then a start loads ${scripts.length} scripts with ${kilobytes.toFixed(1)} KB`)
  expect(scripts.length).toBeLessThanOrEqual(MOST_FILES)
  expect(kilobytes).toBeLessThanOrEqual(MOST_KILOBYTES)

  // The work of the page's thread: unlike the time, it hardly depends on what else the machine does.
  const [light, , heavy] = least('work')
  expect(heavy).toBeLessThan(2 * light!)
})

test('a rating holds up the page no longer with ten years of entries', async ({ page, browser }) => {
  test.setTimeout(90_000)
  await openWithSession(page, await newMember())
  await atHome(page)
  await hasStoredContext(page)
  // Without a network the app goes on with what it has stored.
  await page.route(`${server}/**`, (route) => route.abort())

  const longest: number[] = []
  for (const years of [0, 10]) {
    await leaveInStore(page, { habitData: yearsOfEntries(years) })
    await page.goto('/#/app/home/mood')
    await page.getByRole('slider', { name: 'Your mood' }).press('ArrowRight')
    await browser.startTracing(page, { categories: ['toplevel'] })
    await page.getByRole('button', { name: 'Done' }).click()
    await expect(page.getByRole('tablist')).toBeVisible()
    // The records are written in the background.
    await page.waitForTimeout(1500)
    longest.push(longestTask(await browser.stopTracing()))
  }
  console.log(`A rating blocks the page for ${longest[0]} ms, for ${longest[1]} ms with ten years`)
  // Once it was seconds; a busy machine adds some.
  expect(longest[1]).toBeLessThan(longest[0]! + 150)
})

/** In milliseconds of work on the page's thread. */
function longestTask(trace: Buffer) {
  interface Event {
    name: string
    pid: number
    tid: number
    tdur?: number
    args: { name?: string }
  }
  const { traceEvents } = JSON.parse(String(trace)) as { traceEvents: Event[] }
  const threads = traceEvents.filter(
    ({ name, args }) => name === 'thread_name' && args.name === 'CrRendererMain',
  )
  const isOnPage = ({ pid, tid }: Event) => threads.some((thread) => thread.pid === pid && thread.tid === tid)
  return Math.round(Math.max(...traceEvents.filter(isOnPage).map(({ tdur = 0 }) => tdur)) / 1000)
}

interface Start {
  /** Milliseconds from the opening of the page until Home can be used. */
  time: number
  /** Until the first card stands. */
  firstCard: number
  /** How many of them the page's thread was at work. */
  work: number
  /** Loaded until the first card stands. */
  scripts: string[]
}

/** With a new page, nothing in the cache, and the processor slowed four times. */
async function coldStart(context: BrowserContext, habitData: string): Promise<Start> {
  const page = await context.newPage()
  // Each time: a start with a network replaces them by the latest.
  await leaveInStore(page, { habitData })
  const session = await context.newCDPSession(page)
  await session.send('Network.enable')
  await session.send('Network.setCacheDisabled', { cacheDisabled: true })
  await session.send('Emulation.setCPUThrottlingRate', { rate: 4 })
  await session.send('Performance.enable', { timeDomain: 'threadTicks' })
  await page.addInitScript(noteWhenUsable)
  await page.goto('/')
  const usable = await page.waitForFunction(() => (window as { usable?: number }).usable)
  const { metrics } = await session.send('Performance.getMetrics')
  const card = await page.waitForFunction(
    () => (window as { card?: Pick<Start, 'firstCard' | 'scripts'> }).card,
  )
  const work = 1000 * metrics.find(({ name }) => name === 'TaskDuration')!.value
  const start = { time: (await usable.jsonValue())!, ...(await card.jsonValue())!, work }
  await page.close()
  return start
}

/** Looks from within the page, so that the time does not depend on when the test looks. */
function noteWhenUsable() {
  const look = () => {
    if (!document.querySelector('h1') || !document.querySelector('[role=tab]:enabled'))
      return void requestAnimationFrame(look)
    Object.assign(window, { usable: Math.round(performance.now()) })
  }
  look()
  const lookForCard = () => {
    const hasCard = document.querySelector('.discover > section > *')
    if (!hasCard) return void requestAnimationFrame(lookForCard)
    const loaded = performance.getEntriesByType('resource').map(({ name }) => name)
    const scripts = loaded.filter((name) => name.endsWith('.js'))
    Object.assign(window, { card: { firstCard: Math.round(performance.now()), scripts } })
  }
  lookForCard()
}
