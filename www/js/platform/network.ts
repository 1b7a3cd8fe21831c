import { Network } from '@capacitor/network'
import { onPhone } from './phone.ts'

export interface NetworkState {
  /** "none" without a connection; nothing where the platform does not tell. */
  connectionType(): Promise<string | undefined>
  /** On phones also between two networks, such as "wifi" and "cellular". */
  onChange(listener: (online: boolean, connectionType?: string) => void): void
}

export const network: NetworkState = {
  async connectionType() {
    if (!onPhone) return globalThis.navigator?.onLine === false ? 'none' : 'unknown'
    return Network.getStatus().then(
      (status) => status.connectionType,
      () => undefined,
    )
  },
  onChange(listener) {
    if (onPhone) {
      // Where a Wi-Fi blocks Android's own check of the internet, `connected` stays false.
      void Network.addListener('networkStatusChange', ({ connectionType }) =>
        listener(connectionType !== 'none', connectionType),
      )
      return
    }
    globalThis.window?.addEventListener('online', () => listener(true))
    globalThis.window?.addEventListener('offline', () => listener(false))
  },
}
