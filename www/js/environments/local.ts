import { testing, type EnvironmentSettings } from './settings.ts'

/** The local server of this project. */
export const local: EnvironmentSettings = {
  ...testing,
  serverURL: 'http://localhost:18080/app',
  websocketURL: 'ws://localhost:18080/app',
  collectionsAPIURL: 'http://localhost:9080/v1',
  rollbarEnvironment: 'local-mobile',
}
