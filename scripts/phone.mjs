// Onto a phone or emulator, with the local server of this machine: npm run phone -- android (or ios)
import { execFile, execFileSync } from 'node:child_process'
import { existsSync } from 'node:fs'
import { homedir, hostname, platform as system } from 'node:os'
import { join } from 'node:path'
import { APP_PORT, CONTENT_PORT, SERVER_PORT } from './ports.mjs'
import { installPackages, node, run, startApp } from './prepare.mjs'

const platform = process.argv[2]
if (!['android', 'ios'].includes(platform)) end('Say which phone: npm run phone -- android, or ios.')
if (platform === 'ios' && system() !== 'darwin')
  end('Apps for iPhones can be built only on a Mac with Xcode.')
installPackages()
const missing = missingHere()
if (missing) end(missing)

// An iPhone asks this computer by its name in the network, an Android phone through the cable.
if (platform === 'ios') {
  process.env.SERVER_HOST = hostname().replace(/(\.local)?$/, '.local')
  process.env.LOCAL_NETWORK = JSON.stringify({ NSAllowsLocalNetworking: true })
}
const capacitor = 'node_modules/@capacitor/cli/bin/capacitor'
await orEnd(
  run(['node_modules/vite/bin/vite.js', 'build', '--logLevel', 'warn'], { VITE_BUILD_ENV: 'local' }),
)
if (!existsSync(platform)) await orEnd(run([capacitor, 'add', platform]))

const stop = await startApp()
const cable = platform === 'android' && setInterval(openCable, 1000)
process.on('SIGINT', finish)
process.on('SIGTERM', finish)
// The page itself comes through the cable, too: Chromium lets none of the app's own ask a server without a certificate.
const live = ['--live-reload', '--host', 'localhost', '--port', String(APP_PORT)]
const code = await run([capacitor, 'run', platform, ...(platform === 'android' ? live : [])])
if (code) {
  process.exitCode = code
  finish()
} else console.log('The app is on the phone. The server runs until you press Ctrl+C.')

function missingHere() {
  if (platform === 'ios') {
    const hasXcode = succeeds('xcodebuild', '-version')
    return hasXcode ? undefined : 'Install Xcode, and open it once.'
  }
  if (!existsSync(adb()))
    return 'Install Android Studio, or name the folder of its SDK in the variable ANDROID_HOME.'
  const list = execFileSync(node, ['node_modules/native-run/bin/native-run', 'android', '--list', '--json'])
  const { devices = [], virtualDevices = [] } = JSON.parse(list)
  if (devices.length + virtualDevices.length === 0)
    return 'Connect a phone that allows USB debugging, or make an emulator in Android Studio.'
}

function adb() {
  const { ANDROID_HOME, ANDROID_SDK_ROOT, LOCALAPPDATA = '' } = process.env
  const usual = {
    darwin: join(homedir(), 'Library/Android/sdk'),
    win32: join(LOCALAPPDATA, 'Android/Sdk'),
    linux: join(homedir(), 'Android/sdk'),
  }
  const sdk = ANDROID_HOME ?? ANDROID_SDK_ROOT ?? usual[system()] ?? ''
  return join(sdk, 'platform-tools', system() === 'win32' ? 'adb.exe' : 'adb')
}

/** Again and again: an emulator is still starting, and a phone may be unplugged for a while. */
function openCable() {
  execFile(adb(), ['devices'], (_, devices = '') => {
    for (const [, device] of devices.matchAll(/^(\S+)\tdevice$/gm))
      for (const port of [APP_PORT, SERVER_PORT, CONTENT_PORT])
        execFile(adb(), ['-s', device, 'reverse', `tcp:${port}`, `tcp:${port}`], () => {})
  })
}

function finish() {
  clearInterval(cable)
  stop()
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
