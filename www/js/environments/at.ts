/*
 * The testing settings with their own addresses and Rollbar environment; AT_SECURE_DEVICE is
 * spread from this object.
 */
import { testing, type EnvironmentSettings } from './settings.ts'

export const at: EnvironmentSettings = {
  ...testing,
  serverURL: 'https://server.at.tarnwick.example/app',
  websocketURL: 'wss://server.at.tarnwick.example/app',
  collectionsAPIURL: 'https://collections.at.tarnwick.example/v1',
  rollbarEnvironment: 'at-mobile',
}
