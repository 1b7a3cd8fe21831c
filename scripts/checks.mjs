import { runQuietly } from './prepare.mjs'

export const typeChecks = [
  ['Types of the app', 'node_modules/vue-tsc/bin/vue-tsc.js', '--noEmit'],
  ['Types of the server', 'node_modules/typescript/bin/tsc', '--noEmit', '-p', 'tsconfig.node.json'],
]

/** Beside the tests: each of them keeps one core busy. Answers how many have failed. */
export async function runChecks(checks) {
  const codes = await Promise.all(
    checks.map(async ([name, ...command]) => {
      const { code, output } = await runQuietly(command)
      console.log(code === 0 ? `✓ ${name}` : `✗ ${name}\n${output}`)
      return code
    }),
  )
  return codes.filter((code) => code !== 0).length
}
