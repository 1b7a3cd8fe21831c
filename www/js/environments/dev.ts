/*
 * Lays its own addresses and Rollbar environment over the testing settings, which keep debugging
 * switched on.
 */
import { testing, type EnvironmentSettings } from './settings.ts'

export const dev: EnvironmentSettings = {
  ...testing,
  serverURL: 'https://server.dev.tarnwick.example/app',
  websocketURL: 'wss://server.dev.tarnwick.example/app',
  collectionsAPIURL: 'https://collections.dev.tarnwick.example/v1',
  rollbarEnvironment: 'dev-mobile',
}
