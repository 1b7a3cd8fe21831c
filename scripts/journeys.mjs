import { execFileSync } from 'node:child_process'
import { existsSync } from 'node:fs'
import { run } from './prepare.mjs'

/** The app as the journeys open it: built, and bound to the local server. */
export function buildForJourneys() {
  const build = ['node_modules/vite/bin/vite.js', 'build', '--outDir', '../dist-local', '--logLevel', 'warn']
  return run(build, { VITE_BUILD_ENV: 'local' })
}

/** The journeys run in the system's Chromium. */
export function installBrowser() {
  const found = (process.env.CHROMIUM ?? '') || findOnPath('chromium') || findOnPath('google-chrome')
  if (found) return void (process.env.CHROMIUM = found)
  if (process.getuid?.() !== 0 || !findOnPath('apt-get')) {
    console.error(
      'The browser journeys need Chromium. Install the package "chromium", or name a browser in the variable CHROMIUM.',
    )
    process.exit(1)
  }
  console.log('Installing Chromium …')
  execFileSync('apt-get', ['update', '-qq'], { stdio: 'inherit' })
  execFileSync('apt-get', ['install', '-y', '-qq', 'chromium'], { stdio: ['ignore', 'ignore', 'inherit'] })
  process.env.CHROMIUM = findOnPath('chromium')
}

function findOnPath(command) {
  const folder = (process.env.PATH ?? '').split(':').find((folder) => existsSync(`${folder}/${command}`))
  return folder && `${folder}/${command}`
}
