/** Several copies start and test side by side when each has ports of its own in its environment. */
export const APP_PORT = Number(process.env.APP_PORT ?? 8100)
export const SERVER_PORT = Number(process.env.SERVER_PORT ?? 18080)
export const CONTENT_PORT = Number(process.env.CONTENT_PORT ?? 9080)
