import { App } from '@capacitor/app'
import { onPhone } from './phone.ts'

/** The phone's own back button or back gesture. */
export interface HardwareBack {
  onPress(listener: () => void): void
}

export const hardwareBack: HardwareBack = {
  onPress(listener) {
    if (onPhone) void App.addListener('backButton', listener)
  },
}
