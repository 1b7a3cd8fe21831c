import type { CapacitorConfig } from '@capacitor/cli'
import type { KeyboardResize } from '@capacitor/keyboard'
import { dependencies } from './package.json'

export default {
  appId: 'com.hollbrin.app',
  appName: 'Hollbrin',
  webDir: 'dist',
  android: {
    // It would have the store ask why the app wants 45 kinds of health data, and reads none there.
    includePlugins: Object.keys(dependencies).filter((name) => name !== '@capgo/capacitor-health'),
  },
  plugins: {
    // The shell hides it once the first screen has what it needs.
    SplashScreen: { launchAutoHide: false, backgroundColor: '#1d3a4d' },
    // The page itself ends above the keyboard.
    Keyboard: { resize: 'none' as KeyboardResize },
  },
} satisfies CapacitorConfig
