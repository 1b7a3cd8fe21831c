/*
 * Builds the addresses from the host and ports of the build's environment and replaces the video
 * account settings too.
 */
import { testing, type EnvironmentSettings } from './settings.ts'

const { SERVER_HOST, SERVER_PORT, CONTENT_PORT } = import.meta.env

/** The local server of this project. */
export const local: EnvironmentSettings = {
  ...testing,
  serverURL: `http://${SERVER_HOST}:${SERVER_PORT}/app`,
  websocketURL: `ws://${SERVER_HOST}:${SERVER_PORT}/app`,
  collectionsAPIURL: `http://${SERVER_HOST}:${CONTENT_PORT}/v1`,
  brightcoveAccountId: 'local',
  brightcovePolicyKey: 'local',
  brightcoveAPIURL: `http://${SERVER_HOST}:${SERVER_PORT}/app/playback/v1`,
  rollbarEnvironment: 'local-mobile',
  hasLoopbackRooms: true,
}
