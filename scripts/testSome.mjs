import { readdirSync } from 'node:fs'
import { normalize, sep } from 'node:path'
import { runChecks, typeChecks } from './checks.mjs'
import { runJourneys } from './journeys.mjs'
import { run } from './prepare.mjs'

/**
 * Runs the unit tests and journeys of features, files or folders, by their names or paths, and what any change may
 * break: types and texts. Answers an exit code.
 */
export async function testSome(names) {
  const files = ['www', 'server', 'scripts', 'e2e'].flatMap(testsIn)
  const wanted = new Set(names.flatMap((name) => named(name, files)))
  const journeys = [...wanted].filter((file) => file.startsWith('e2e/'))
  const units = [...wanted].filter((file) => !file.startsWith('e2e/'))

  const checks = runChecks(typeChecks)
  const unitCode = await run(['node_modules/vitest/vitest.mjs', 'run', 'www/js/texts.test.ts', ...units])
  const output = `test-results/${names.join('-').replace(/\W+/g, '-')}`
  const journeyCode =
    journeys.length && (await runJourneys([...journeys, '--reporter=list', `--output=${output}`]))
  return unitCode || journeyCode || (await checks)
}

const testsIn = (folder) =>
  readdirSync(folder, { recursive: true })
    .map((file) => `${folder}/${file.replaceAll(sep, '/')}`)
    .filter((file) => /\.(test|spec)\.ts$/.test(file))

function named(name, files) {
  const path = normalize(name).replaceAll(sep, '/').replace(/\/$/, '')
  const found = files.filter((file) => `/${file}/`.includes(`/${path}/`) || `/${file}`.includes(`/${path}.`))
  if (found.length) return found
  console.error(`No test is named "${name}". Features have the names of the folders in e2e/.`)
  process.exit(1)
}
