/** Tells which link brought a member here. */
export interface Attribution {
  setUser(id: string): Promise<void>
  /** The names say nothing about anybody's health. */
  sendEvent(name: string): void
}

/** Without a client, which a build has to configure, links open the app and nothing more is known. */
export const attribution: { client?: Attribution } = {}
