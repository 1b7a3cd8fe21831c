import type { TextKey } from '../../www/js/texts.ts'

/** Thrown by any step of a request: ends it with this status. */
export class Refusal extends Error {
  readonly status: number
  readonly body: { key?: TextKey; message?: TextKey; details?: TextKey; code?: number }

  /** The key names the text that tells the member why; screens look for it under three names. */
  constructor(status: number, key?: TextKey, code?: number) {
    super(`${status} ${key ?? ''}`)
    this.status = status
    this.body = { key, message: key, details: key, code }
  }
}
