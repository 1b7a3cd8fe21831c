import { defineConfig, devices } from '@playwright/test'
import type { Fixtures } from './e2e/support/test.ts'
import { APP_PORT, SERVER_PORT } from './scripts/ports.mjs'

export default defineConfig<Fixtures>({
  testDir: 'e2e',
  outputDir: 'test-results/journeys',
  fullyParallel: true,
  // Servers and checks run beside them.
  workers: '75%',
  // Where a failure costs a whole delivery, one that does not come again is only reported.
  retries: process.env.CI ? 2 : 0,
  // Generous, for machines that are busy with other things.
  timeout: 90_000,
  expect: { timeout: 15_000 },
  reporter: [['list'], ['json']],
  use: {
    ...devices['Pixel 7'],
    viewport: { width: 390, height: 844 },
    baseURL: `http://localhost:${APP_PORT}`,
    // Animations off: the app follows the system's wish.
    contextOptions: { reducedMotion: 'reduce' },
    screenshot: 'only-on-failure',
    // A button that has another name fails here, not minutes later.
    actionTimeout: 30_000,
    // Costs a third of the time: TRACE=1 asks for it.
    trace: process.env.TRACE ? 'retain-on-failure' : 'off',
    launchOptions: {
      executablePath: process.env.CHROMIUM ?? '/usr/bin/chromium-headless-shell',
      args: [
        '--disable-background-networking',
        '--disable-component-update',
        '--disable-sync',
        '--no-first-run',
        '--disable-quic',
        // A microphone that beeps, and nobody who is asked for it.
        '--use-fake-device-for-media-stream',
        '--use-fake-ui-for-media-stream',
        // Video sessions go from page to page of this machine.
        '--allow-loopback-in-peer-connection',
      ],
    },
  },
  projects: [
    { name: 'browser' },
    // Once more what differs there: the stores, the lock, the ways in and out.
    { name: 'phone', grep: /@phone/, use: { onPhone: true } },
  ],
  webServer: [
    {
      command: 'node_modules/node/bin/node server/main.ts --memory',
      url: `http://localhost:${SERVER_PORT}/app/health`,
      gracefulShutdown: { signal: 'SIGTERM', timeout: 1000 },
    },
    {
      command: `node_modules/node/bin/node node_modules/vite/bin/vite.js preview --bypass-lock --outDir ${process.env.APP_BUILD ?? '../dist-local'}`,
      url: `http://localhost:${APP_PORT}`,
    },
  ],
})
