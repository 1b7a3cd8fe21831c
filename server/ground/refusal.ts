/** Thrown by any step of a request: ends it with this status. */
export class Refusal extends Error {
  readonly status: number
  readonly body: { key?: string; message?: string; code?: number }

  /** The key names the text that tells the member why; screens look for it under either name. */
  constructor(status: number, key?: string, code?: number) {
    super(`${status} ${key ?? ''}`)
    this.status = status
    this.body = { key, message: key, code }
  }
}
