import { version } from '../../../package.json'

/** Always four numbers. */
export const APP_FULL_VERSION = `${version}.0`

const { VITE_ROLLBAR_ENABLED, VITE_ROLLBAR_TOKEN, VITE_ROLLBAR_CODE_VERSION } = import.meta.env

export const ROLLBAR_ENABLED = VITE_ROLLBAR_ENABLED === 'true'
export const ROLLBAR_TOKEN = VITE_ROLLBAR_TOKEN
/** The source revision that the build was made from. */
export const ROLLBAR_CODE_VERSION = VITE_ROLLBAR_CODE_VERSION
