/*
 * Builds on the settings shared everywhere, not the testing ones, so the debugging flags and
 * service keys are set here.
 */
import { everywhere, type EnvironmentSettings } from './settings.ts'

export const prod: EnvironmentSettings = {
  ...everywhere,
  serverURL: 'https://server.tarnwick.example/app',
  websocketURL: 'wss://server.tarnwick.example/app',
  collectionsAPIURL: 'https://collections.tarnwick.example/v1',
  gaTrackingCode: '',
  isDebuggable: false,
  development: false,
  brazeAndroidAPIKey: '',
  brazeIOSAPIKey: '',
  rollbarEnvironment: 'prod-mobile',
}
