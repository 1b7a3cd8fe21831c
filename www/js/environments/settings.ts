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
  /** Comes from the settings of the build. */
  brightcovePolicyKey: string
  /** Where the video host tells the addresses of its videos, and the host name of its web player. */
  brightcoveAPIURL: string
  brightcovePlayerHost: string
  /** The device counts as having a secure lock screen. */
  simulateSecureDevice?: true
  /** The server carries the video rooms itself, from page to page of one machine. */
  hasLoopbackRooms?: true
}

export const everywhere = {
  storageAllowed: true,
  brightcoveAccountId: import.meta.env.VITE_BRIGHTCOVE_ACCOUNT_ID ?? '',
  brightcovePolicyKey: import.meta.env.VITE_BRIGHTCOVE_POLICY_KEY ?? '',
  brightcoveAPIURL: 'https://edge.api.brightcove.com/playback/v1',
  brightcovePlayerHost: 'players.brightcove.net',
}

export const testing = {
  ...everywhere,
  gaTrackingCode: '',
  isDebuggable: true,
  development: true,
  brazeAndroidAPIKey: '',
  brazeIOSAPIKey: '',
}
