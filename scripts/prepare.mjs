// Runs on whatever Node a machine has, before anything is installed: no packages here.
import { execFileSync, spawn } from 'node:child_process'
import { createHash } from 'node:crypto'
import { existsSync, readFileSync, writeFileSync } from 'node:fs'
import { fileURLToPath } from 'node:url'

export const root = fileURLToPath(new URL('..', import.meta.url))
process.chdir(root)

/** Installs the packages when the lock file has changed since the last time. */
export function installPackages() {
  const stamp = 'node_modules/.installed'
  const lock = createHash('sha256').update(readFileSync('package-lock.json')).digest('hex')
  if (existsSync(stamp) && readFileSync(stamp, 'utf8') === lock) return
  console.log('Installing packages …')
  execFileSync('npm', ['ci', '--loglevel=error'], { stdio: 'inherit', shell: process.platform === 'win32' })
  writeFileSync(stamp, lock)
}

/** The project's own Node (24), which runs TypeScript as it stands. */
export const node = 'node_modules/node/bin/node'

export function start(...args) {
  return spawn(node, args, { stdio: 'inherit' })
}

/** Runs a command to its end and answers its exit code. */
export function run(args, env = {}) {
  return new Promise((resolve, reject) => {
    const child = spawn(node, args, { stdio: 'inherit', env: { ...process.env, ...env } })
    child.on('error', reject)
    child.on('exit', (code) => resolve(code ?? 1))
  })
}
