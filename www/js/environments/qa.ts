/*
 * Testing settings with separate addresses and Rollbar environment; QA_SECURE_DEVICE adds the
 * simulated lock screen to a copy.
 */
import { testing, type EnvironmentSettings } from './settings.ts'

export const qa: EnvironmentSettings = {
  ...testing,
  serverURL: 'https://server.qa.tarnwick.example/app',
  websocketURL: 'wss://server.qa.tarnwick.example/app',
  collectionsAPIURL: 'https://collections.qa.tarnwick.example/v1',
  rollbarEnvironment: 'qa-mobile',
}
