/*
 * Imports each module that takes part in an import cycle as the first one, since in a cycle the
 * starting point decides what is still undefined while loading. The cycles are found by reading
 * the import lines in the source texts.
 */
import { expect, it, vi } from 'vitest'

const modules = import.meta.glob(['./**/*.ts', '!./**/*.test.ts'])
const texts = import.meta.glob<string>(['./**/*.ts', '!./**/*.test.ts'], {
  query: '?raw',
  import: 'default',
  eager: true,
})
/** What each module needs while it loads. */
const needs = new Map(Object.entries(texts).map(([path, text]) => [path, needsOf(path, text)]))

function needsOf(path: string, text: string) {
  const imports = text.matchAll(/^(?:import|export) (?!type )[^;]*?from '(\.[^']+)'/gm)
  return [...imports].map(([, to]) => `.${new URL(to!, new URL(path, 'file:///')).pathname}`)
}

function leadsBack(path: string) {
  const seen = new Set(needs.get(path))
  // A Set also visits what is added during the loop, so this follows imports of imports until
  // nothing new turns up.
  for (const next of seen) for (const further of needs.get(next) ?? []) seen.add(further)
  return seen.has(path)
}

it('loads whichever module comes first', { timeout: 60_000 }, async () => {
  const failed: string[] = []
  // Only where modules need each other does the order matter.
  const doubtful = Object.keys(modules).filter(leadsBack)
  for (const path of doubtful) {
    // Without this, modules loaded in an earlier round would come from the cache.
    vi.resetModules()
    await modules[path]!().catch((error: unknown) => failed.push(`${path}: ${String(error)}`))
  }
  expect(failed).toEqual([])
})
