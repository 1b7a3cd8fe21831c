import { execFileSync } from 'node:child_process'
import { existsSync, mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { freePorts } from './ports.mjs'
import { run } from './prepare.mjs'

/**
 * Runs journeys on a build and on ports of their own, so nothing that runs beside them matters. Takes the arguments
 * of Playwright's command, and answers its exit code.
 */
export async function runJourneys(args = [], env = {}) {
  await installBrowser()
  const APP_BUILD = mkdtempSync(join(tmpdir(), 'journeys-'))
  const own = { ...(await freePorts()), APP_BUILD, VITE_BUILD_ENV: 'local', ...env }
  // Vite refuses to build twice at the same time, though each has a folder of its own.
  const vite = ['node_modules/vite/bin/vite.js', 'build', '--bypass-lock']
  const build = [...vite, '--outDir', APP_BUILD, '--logLevel', 'warn']
  const code =
    (await run(build, own)) || (await run(['node_modules/@playwright/test/cli.js', 'test', ...args], own))
  rmSync(APP_BUILD, { recursive: true, force: true })
  return code
}

const BROWSER = 'chromium-headless-shell'

/**
 * The browser of the system, or else Playwright's own. The one without windows takes a third less time than the whole
 * Chromium.
 */
export async function installBrowser() {
  process.env.CHROMIUM ||= [BROWSER, 'chromium', 'google-chrome'].map(findOnPath).find(Boolean) ?? ''
  if (process.env.CHROMIUM) return
  // Here, since a fresh copy of the project has no packages when it reads this file.
  const { chromium } = await import('@playwright/test')
  const own = chromium.executablePath()
  if (existsSync(own)) return void (process.env.CHROMIUM = own)
  if (!canInstall()) {
    console.error(
      'This needs Chromium. Install it by "npx playwright install chromium", or name a browser in the variable CHROMIUM.',
    )
    process.exit(1)
  }
  install(BROWSER)
  process.env.CHROMIUM = findOnPath(BROWSER)
}

/** For the one journey through the engine of iPhones, which is left out where there is none. */
export function installWebKit() {
  if (findOnPath('WebKitWebDriver') || !canInstall()) return
  try {
    install('webkit2gtk-driver', 'xvfb')
  } catch {
    console.log('WebKit cannot be installed here.')
  }
}

const canInstall = () => process.getuid?.() === 0 && findOnPath('apt-get')

function install(...packages) {
  console.log(`Installing ${packages.join(' and ')} …`)
  const env = { ...process.env, DEBIAN_FRONTEND: 'noninteractive' }
  const options = ['install', '-y', '-qq', '--no-install-recommends']
  execFileSync('apt-get', ['update', '-qq'], { stdio: 'inherit' })
  execFileSync('apt-get', [...options, ...packages], { stdio: ['ignore', 'ignore', 'inherit'], env })
}

function findOnPath(command) {
  const folder = (process.env.PATH ?? '').split(':').find((folder) => existsSync(`${folder}/${command}`))
  return folder && `${folder}/${command}`
}
