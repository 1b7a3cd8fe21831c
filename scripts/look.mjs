// Takes pictures of screens as Robin sees them: npm run look -- /app/habits /app/goals
import { installBrowser } from './journeys.mjs'
import { APP_PORT } from './ports.mjs'
import { installPackages, run, startApp } from './prepare.mjs'

installPackages()
await installBrowser()
const isRunning = await fetch(`http://localhost:${APP_PORT}`).catch(() => false)
const stop = isRunning ? () => {} : await startApp()
process.exitCode = await run(['scripts/look.ts', ...process.argv.slice(2)])
stop()
