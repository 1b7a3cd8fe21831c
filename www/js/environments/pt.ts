/*
 * The spread comes first, so the addresses and Rollbar environment below win over the testing
 * settings.
 */
import { testing, type EnvironmentSettings } from './settings.ts'

export const pt: EnvironmentSettings = {
  ...testing,
  serverURL: 'https://server.pt.tarnwick.example/app',
  websocketURL: 'wss://server.pt.tarnwick.example/app',
  collectionsAPIURL: 'https://collections.pt.tarnwick.example/v1',
  rollbarEnvironment: 'pt-mobile',
}
