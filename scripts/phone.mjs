// Onto a phone or emulator, with the local server of this machine: npm run phone -- android (or ios)
import { execFile, execFileSync, spawnSync } from 'node:child_process'
import { existsSync, mkdirSync } from 'node:fs'
import { homedir, platform as system } from 'node:os'
import { join } from 'node:path'
import { APP_PORT, CONTENT_PORT, SERVER_PORT } from './ports.mjs'
import { installPackages, node, run, startApp } from './prepare.mjs'

const platform = process.argv[2]
if (!['android', 'ios'].includes(platform)) end('Say which phone: npm run phone -- android, or ios.')
if (platform === 'ios' && system() !== 'darwin')
  end('Apps for iPhones can be built only on a Mac with Xcode.')
installPackages()
const adb = platform === 'android' && findSdk()
const missing = missingHere()
if (missing) end(missing)

// An iPhone asks this computer by its name in the network, an Android phone through the cable.
if (platform === 'ios') {
  // Not its host name, which routers change.
  const name = execFileSync('scutil', ['--get', 'LocalHostName'], { encoding: 'utf8' })
  process.env.SERVER_HOST = `${name.trim()}.local`
  process.env.LOCAL_NETWORK = JSON.stringify({ NSAllowsLocalNetworking: true })
}
const capacitor = 'node_modules/@capacitor/cli/bin/capacitor'
await orEnd(
  run(['node_modules/vite/bin/vite.js', 'build', '--logLevel', 'warn'], { VITE_BUILD_ENV: 'local' }),
)
if (!existsSync(platform)) await orEnd(run([capacitor, 'add', platform]))

const onPhone = new AbortController()
const stop = await startApp(finish)
const cable = platform === 'android' && setInterval(openCable, 1000)
process.on('SIGINT', finish)
process.on('SIGTERM', finish)
// The page itself comes through the cable, too: Chromium lets none of the app's own ask a server without a certificate.
const live = ['--live-reload', '--host', 'localhost', '--port', String(APP_PORT)]
const options = platform === 'android' ? live : []
const code = await run([capacitor, 'run', platform, ...options], {}, onPhone.signal)
// With Android, the command itself stays until Ctrl+C.
if (code || platform === 'android') {
  process.exitCode = code
  finish()
} else console.log('The app is on the phone. The server runs until you press Ctrl+C.')

function missingHere() {
  if (platform === 'ios') {
    const hasXcode = succeeds('xcodebuild', '-version')
    return hasXcode ? undefined : 'Install Xcode, and open it once.'
  }
  if (!adb) return 'Install Android Studio, or name the folder of its SDK in the variable ANDROID_HOME.'
  if (javaVersion() < 21)
    return 'Install Java 21, or name the folder of the one in Android Studio (“jbr”) in the variable JAVA_HOME.'
  // Phones are looked for only where this folder is, which a new SDK has not made yet.
  mkdirSync(join(homedir(), '.android'), { recursive: true })
  const list = execFileSync(node, ['node_modules/native-run/bin/native-run', 'android', '--list', '--json'])
  const { devices = [], virtualDevices = [] } = JSON.parse(list)
  if (devices.length + virtualDevices.length === 0)
    return 'Connect a phone that allows USB debugging, or make an emulator in Android Studio.'
}

/** Where somebody says it is, or where Android Studio puts it. Answers the program that talks to phones. */
function findSdk() {
  const { ANDROID_HOME, ANDROID_SDK_ROOT, LOCALAPPDATA = '' } = process.env
  const usual = {
    darwin: join(homedir(), 'Library/Android/sdk'),
    win32: join(LOCALAPPDATA, 'Android/Sdk'),
    linux: join(homedir(), 'Android/Sdk'),
  }
  const sdk = ANDROID_HOME ?? ANDROID_SDK_ROOT ?? usual[system()] ?? ''
  const program = join(sdk, 'platform-tools', system() === 'win32' ? 'adb.exe' : 'adb')
  if (!existsSync(program)) return
  // Else the build does not find it.
  process.env.ANDROID_HOME = sdk
  return program
}

/** Again and again: an emulator is still starting, and a phone may be unplugged for a while. */
function openCable() {
  execFile(adb, ['devices'], (_, devices = '') => {
    for (const [, device] of devices.matchAll(/^(\S+)\tdevice$/gm))
      for (const port of [APP_PORT, SERVER_PORT, CONTENT_PORT])
        execFile(adb, ['-s', device, 'reverse', `tcp:${port}`, `tcp:${port}`], () => {})
  })
}

function finish() {
  clearInterval(cable)
  onPhone.abort()
  stop()
}

/** Of the one that builds the app. 0 where there is none. */
function javaVersion() {
  const { JAVA_HOME } = process.env
  // It tells its version among the errors, as in: openjdk version "21.0.4" 2024-07-16
  const { stderr } = spawnSync(JAVA_HOME ? join(JAVA_HOME, 'bin/java') : 'java', ['-version'])
  return Number(/version "(\d+)/.exec(stderr)?.[1] ?? 0)
}

function succeeds(...[command, ...options]) {
  try {
    execFileSync(command, options, { stdio: 'ignore' })
    return true
  } catch {
    return false
  }
}

async function orEnd(step) {
  const code = await step
  if (code) process.exit(code)
}

function end(message) {
  console.error(message)
  process.exit(1)
}
