// How long a cold start takes with the processor slowed four times, also with ten years of entries, and how much it
// loads until Home's first card stands.
import { buildForJourneys, installBrowser } from './journeys.mjs'
import { installPackages, run } from './prepare.mjs'

installPackages()
installBrowser()
const measure = [
  'node_modules/@playwright/test/cli.js',
  'test',
  'e2e/shell/speed.spec.ts',
  '--reporter=list',
  '--workers=1',
]
process.exitCode = (await buildForJourneys()) || (await run(measure, { STARTS: '10' }))
