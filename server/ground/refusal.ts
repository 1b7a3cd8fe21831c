/** Thrown by any step of a request: ends it with this status. */
export class Refusal extends Error {
  readonly status: number
  readonly body: { key?: string; message?: string; details?: string; code?: number }

  /** The key names the text that tells the member why; screens look for it under three names. */
  constructor(status: number, key?: string, code?: number) {
    super(`${status} ${key ?? ''}`)
    this.status = status
    this.body = { key, message: key, details: key, code }
  }
}
