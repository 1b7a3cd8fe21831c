import type { CapacitorConfig } from '@capacitor/cli'
import type { KeyboardResize } from '@capacitor/keyboard'
import { existsSync } from 'node:fs'
import { dependencies } from './package.json'

/** It would have the store ask why the app wants 45 kinds of health data, and reads none there. */
const leftOut = ['@capgo/capacitor-health']
// Without the file of an account, registering for pushes ends the app.
if (!existsSync('native/google-services.json')) leftOut.push('@capacitor/push-notifications')

export default {
  appId: 'com.hollbrin.app',
  appName: 'Hollbrin',
  webDir: 'dist',
  android: {
    includePlugins: Object.keys(dependencies).filter((name) => !leftOut.includes(name)),
  },
  plugins: {
    // The shell hides it once the first screen has what it needs.
    SplashScreen: { launchAutoHide: false, backgroundColor: '#1d3a4d' },
    // Else Android draws the first page below the status bar, and then moves it.
    SystemBars: { initialViewportFitValueHint: 'cover' },
    // The page itself ends above the keyboard.
    Keyboard: { resize: 'none' as KeyboardResize },
  },
} satisfies CapacitorConfig
