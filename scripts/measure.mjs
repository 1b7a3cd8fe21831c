// How long a cold start takes with the processor slowed four times, also with ten years of entries, and how much it
// loads until Home's first card stands.
import { runJourneys } from './journeys.mjs'
import { installPackages } from './prepare.mjs'

installPackages()
const measure = ['e2e/shell/speed.spec.ts', '--reporter=list', '--workers=1']
process.exitCode = await runJourneys(measure, { STARTS: '10' })
