export const APP_PORT: number
export const SERVER_PORT: number
export const CONTENT_PORT: number
export const SERVER_HOST: string
export function freePorts(): Promise<{ APP_PORT: number; SERVER_PORT: number; CONTENT_PORT: number }>
export function answers(address: string): Promise<boolean>
