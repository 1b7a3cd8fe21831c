import { registerPlugin } from '@capacitor/core'
import { onPhone } from './phone.ts'

export interface LockScreen {
  /** Whether a PIN, pattern or password guards the phone; nothing where it cannot be asked. */
  isSecure(): Promise<boolean | undefined>
}

// The native half of @aparajita/capacitor-biometric-auth; its other half asks for fingerprints.
const plugin = registerPlugin<{ checkBiometry(): Promise<{ deviceIsSecure: boolean }> }>(
  'BiometricAuthNative',
)

export const lockScreen: LockScreen = {
  isSecure: async () => (onPhone ? (await plugin.checkBiometry()).deviceIsSecure : undefined),
}
