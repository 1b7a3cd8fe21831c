import { readFileSync } from 'node:fs'
import type { Page } from '@playwright/test'
import type axe from 'axe-core'

const source = readFileSync('node_modules/axe-core/axe.min.js', 'utf8')

/** What the automated check finds on the page as it stands, or in a part of it. Expect it to be empty. */
export async function accessibilityFaults(page: Page, part = 'html') {
  await page.evaluate(source)
  return page.evaluate(async (part) => {
    const { violations } = await (globalThis as unknown as { axe: typeof axe }).axe.run(part)
    return violations.map(({ help, nodes }) => ({ help, where: nodes.map((node) => node.html) }))
  }, part)
}
