/** What one server environment needs to be told. Keys and codes that are empty switch their service off. */
export interface EnvironmentSettings {
  /** Base address of the app server's REST interface. */
  serverURL: string
  websocketURL: string
  collectionsAPIURL: string
  gaTrackingCode: string
  /** Verbose error reports. */
  isDebuggable: boolean
  development: boolean
  /** Whether the phone's secure store may be used. */
  storageAllowed: boolean
  brazeAndroidAPIKey: string
  brazeIOSAPIKey: string
  rollbarEnvironment: string
  brightcoveAccountId: string
  brightcovePolicyKey: string
  /** The device counts as having a secure lock screen. */
  simulateSecureDevice?: true
}

export const everywhere = {
  storageAllowed: true,
  brightcoveAccountId: '',
  brightcovePolicyKey: '',
}

export const testing = {
  ...everywhere,
  gaTrackingCode: '',
  isDebuggable: true,
  development: true,
  brazeAndroidAPIKey: '',
  brazeIOSAPIKey: '',
}
