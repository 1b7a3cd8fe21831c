// How long a start takes with the processor slowed four times, and how much it loads until Home can be used.
import { buildForJourneys, installBrowser } from './journeys.mjs'
import { installPackages, run } from './prepare.mjs'

installPackages()
installBrowser()
const measure = ['node_modules/@playwright/test/cli.js', 'test', 'speed', '--reporter=list']
process.exitCode = (await buildForJourneys()) || (await run(measure, { STARTS: '10' }))
