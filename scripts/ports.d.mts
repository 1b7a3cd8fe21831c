export const APP_PORT: number
export const SERVER_PORT: number
export const CONTENT_PORT: number
export const SERVER_HOST: string
