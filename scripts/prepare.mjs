// Runs on whatever Node a machine has, before anything is installed: no packages here.
import { execFile, execFileSync, spawn } from 'node:child_process'
import { createHash } from 'node:crypto'
import { existsSync, readFileSync, writeFileSync } from 'node:fs'
import { fileURLToPath } from 'node:url'
import { APP_PORT, CONTENT_PORT, isFree, SERVER_PORT } from './ports.mjs'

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

/**
 * The local server, anew after each change of its files, and the app. Answers a function that stops both; when one of
 * them ends by itself, the other does, and `ended` is called.
 */
export async function startApp(ended = () => {}) {
  await needFreePorts()
  const env = { ...process.env, VITE_BUILD_ENV: 'local' }
  const commands = [
    ['--watch-path=server', '--watch-preserve-output', 'server/main.ts'],
    ['node_modules/vite/bin/vite.js', '--clearScreen', 'false'],
  ]
  const children = commands.map((args) => spawn(node, args, { stdio: 'inherit', env }))
  let isWanted = true
  const stop = () => {
    isWanted = false
    for (const child of children) child.kill()
  }
  for (const child of children) {
    child.on('exit', (code) => {
      if (!isWanted) return
      process.exitCode = code ?? 1
      stop()
      ended()
    })
  }
  return stop
}

async function needFreePorts() {
  const ports = [APP_PORT, SERVER_PORT, CONTENT_PORT]
  const areFree = await Promise.all(ports.map(isFree))
  const taken = ports.filter((_, index) => !areFree[index]).join(', ')
  if (!taken) return
  console.error(
    `Something already runs on port ${taken}: end it. Other ports, named in the variables APP_PORT, SERVER_PORT and CONTENT_PORT, are for another copy of the project.`,
  )
  process.exit(1)
}

/** Runs a command to its end, or until the signal comes, and answers its exit code. */
export function run(args, env = {}, signal) {
  return new Promise((resolve, reject) => {
    const child = spawn(node, args, { stdio: 'inherit', env: { ...process.env, ...env }, signal })
    child.on('error', (error) => signal?.aborted || reject(error))
    child.on('exit', (code) => resolve(code ?? 1))
  })
}

/** The same beside other commands: answers what it has to say, too. */
export function runQuietly(args) {
  return new Promise((resolve) => {
    execFile(node, args, { maxBuffer: 1e8 }, (error, output, errors) =>
      resolve({ code: error ? 1 : 0, output: output + errors }),
    )
  })
}
