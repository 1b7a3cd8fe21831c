import { existsSync, mkdirSync, readFileSync, rmSync } from 'node:fs'
import { runChecks, typeChecks } from './checks.mjs'
import { installBrowser, installWebKit, runJourneys } from './journeys.mjs'
import { installPackages, run } from './prepare.mjs'
import { testSome } from './testSome.mjs'

const results = 'test-results'
const unitResults = `${results}/unit.json`
const journeyResults = `${results}/journeys.json`

installPackages()
if (process.argv.length > 2) process.exit(await testSome(process.argv.slice(2)))

await installBrowser()
installWebKit()
rmSync(results, { recursive: true, force: true })
mkdirSync(results)

const checks = runChecks([
  ...typeChecks,
  ['Lint', 'node_modules/eslint/bin/eslint.js', '--max-warnings=0', '.'],
  ['Format', 'node_modules/prettier/bin/prettier.cjs', '--check', '--log-level', 'warn', '.'],
])

const vitest = ['node_modules/vitest/vitest.mjs', 'run', '--reporter=default', '--reporter=json']
const unitCode = await run([...vitest, `--outputFile.json=${unitResults}`])
const journeyCode = await runJourneys([], { PLAYWRIGHT_JSON_OUTPUT_FILE: journeyResults })
const brokenChecks = await checks

const unit = read(unitResults)
const journeys = read(journeyResults)?.stats
const passed = (unit?.numPassedTests ?? 0) + (journeys ? journeys.expected + journeys.flaky : 0)
let failed = brokenChecks + (unit?.numFailedTests ?? 0) + (journeys?.unexpected ?? 0)
// A step that broke before it could count a test is a failure all the same.
if ((unitCode || journeyCode) && failed === 0) failed = 1

console.log(`\n${passed} passed, ${failed} failed`)
process.exitCode = failed > 0 ? 1 : 0

function read(file) {
  return existsSync(file) ? JSON.parse(readFileSync(file, 'utf8')) : undefined
}
