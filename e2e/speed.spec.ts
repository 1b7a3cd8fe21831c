import { gzipSync } from 'node:zlib'
import { expect, test, type Page } from '@playwright/test'
import { newMember } from './support/server.ts'
import { openWithSession } from './support/session.ts'

test('carries little until Home can be used', async ({ page }) => {
  const member = await newMember()
  await openWithSession(page, member)
  await page.getByRole('tab', { name: 'Home', disabled: false }).waitFor()

  // A later start, with what the first one has left on the phone.
  await slowProcessor(page, 4)
  const scripts: Promise<{ name: string; size: number }>[] = []
  page.on('response', (response) => {
    if (response.request().resourceType() !== 'script') return
    scripts.push(response.body().then((body) => ({ name: response.url(), size: gzipSync(body).length })))
  })
  await page.addInitScript(noteWhenUsable)
  await page.reload()
  const time = await page.waitForFunction(() => (window as { usableAfter?: number }).usableAfter)
  const all = await Promise.all(scripts)
  console.log(await time.jsonValue(), all.length, all.reduce((a, b) => a + b.size, 0), all)
})

async function slowProcessor(page: Page, rate: number) {
  const session = await page.context().newCDPSession(page)
  await session.send('Emulation.setCPUThrottlingRate', { rate })
}

function noteWhenUsable() {
  const check = () => {
    const home = document.querySelector('h1')
    const tab = document.querySelector('[role=tab]:enabled')
    if (home && tab) (window as { usableAfter?: number }).usableAfter = performance.now()
    else requestAnimationFrame(check)
  }
  check()
}
