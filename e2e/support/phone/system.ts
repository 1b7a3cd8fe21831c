import type { InAppReviewPlugin } from '@capacitor-community/in-app-review'
import type { KeepAwakePlugin } from '@capacitor-community/keep-awake'
import type { AppPlugin } from '@capacitor/app'
import type { BrowserPlugin } from '@capacitor/browser'
import type { ClipboardPlugin } from '@capacitor/clipboard'
import type { DevicePlugin } from '@capacitor/device'
import type { HapticsPlugin } from '@capacitor/haptics'
import type { NetworkPlugin } from '@capacitor/network'
import type { ScreenReaderPlugin } from '@capacitor/screen-reader'
import type { SharePlugin } from '@capacitor/share'
import type { SplashScreenPlugin } from '@capacitor/splash-screen'
import type { StatusBarPlugin } from '@capacitor/status-bar'
import type { TextZoomPlugin } from '@capacitor/text-zoom'
import type { DatetimePickerPlugin } from '@capawesome-team/capacitor-datetime-picker'
import type { Phone } from '../phone.ts'

/** For calls whose answer says nothing. Journeys find them among `phone.calls`. */
const done = async () => {}

export const systemPlugins = (phone: Phone) => ({
  App: { minimizeApp: () => phone.leaveApp() } satisfies Partial<AppPlugin>,
  BiometricAuthNative: { checkBiometry: () => ({ deviceIsSecure: phone.hasLockScreen }) },
  Browser: { open: done } satisfies Partial<BrowserPlugin>,
  Clipboard: { write: done } satisfies Partial<ClipboardPlugin>,
  DatetimePicker: {
    async present() {
      if (!phone.pickedTime) throw Object.assign(new Error('The picker was closed.'), { code: 'dismissed' })
      return { value: phone.pickedTime }
    },
  } satisfies Partial<DatetimePickerPlugin>,
  Device: {
    getId: async () => ({ identifier: 'a-pretended-phone' }),
    getInfo: async () => ({
      ...(phone.platform === 'ios'
        ? { model: 'iPhone17,1', osVersion: '18.2.1', manufacturer: 'Apple' }
        : { model: 'Pixel 7', osVersion: '15', manufacturer: 'Google' }),
      platform: phone.platform,
      operatingSystem: phone.platform,
      isVirtual: true,
      webViewVersion: '140',
    }),
    getLanguageTag: async () => ({ value: 'en-US' }),
  } satisfies Partial<DevicePlugin>,
  Haptics: { impact: done, notification: done } satisfies Partial<HapticsPlugin>,
  InAppReview: { requestReview: done } satisfies Partial<InAppReviewPlugin>,
  KeepAwake: { keepAwake: done, allowSleep: done } satisfies Partial<KeepAwakePlugin>,
  // Android knows no bar above its keyboard.
  Keyboard: { hide: done, ...(phone.platform === 'ios' && { setAccessoryBarVisible: done }) },
  Network: { getStatus: async () => phone.networkStatus } satisfies Partial<NetworkPlugin>,
  PrivacyScreen: { enable: done, disable: done },
  ScreenReader: {
    isEnabled: async () => ({ value: phone.hasScreenReader }),
  } satisfies Partial<ScreenReaderPlugin>,
  Share: { share: async () => ({}) } satisfies Partial<SharePlugin>,
  SplashScreen: { hide: done } satisfies Partial<SplashScreenPlugin>,
  SystemBars: { setStyle: done },
  StatusBar: { setStyle: done } satisfies Partial<StatusBarPlugin>,
  TextZoom: { getPreferred: async () => ({ value: 1 }), set: done } satisfies Partial<TextZoomPlugin>,
})
