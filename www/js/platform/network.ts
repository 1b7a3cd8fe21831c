import { Network } from '@capacitor/network'

export interface NetworkState {
  /** "none" without a connection; nothing where the platform does not tell. */
  connectionType(): Promise<string | undefined>
  onChange(listener: (online: boolean) => void): void
}

export const network: NetworkState = {
  connectionType: () =>
    Network.getStatus().then(
      (status) => status.connectionType,
      () => undefined,
    ),
  onChange(listener) {
    Network.addListener('networkStatusChange', (status) => listener(status.connected)).catch(() => {})
  },
}
