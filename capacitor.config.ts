import type { CapacitorConfig } from '@capacitor/cli'

export default {
  appId: 'com.hollbrin.app',
  appName: 'Hollbrin',
  webDir: 'dist',
  plugins: {
    // The shell hides it once the first screen has what it needs.
    SplashScreen: { launchAutoHide: false, backgroundColor: '#1d3a4d' },
    // The page itself ends above the keyboard.
    Keyboard: { resize: 'none' },
  },
} satisfies CapacitorConfig
