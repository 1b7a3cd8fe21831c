import { SERVER_HOST, SERVER_PORT } from '../../scripts/ports.mjs'

/** The whole address of a path, for what is fetched or opened from outside the app's own requests. */
export const addressOf = (path: string) => `http://${SERVER_HOST}:${SERVER_PORT}/app${path}`
