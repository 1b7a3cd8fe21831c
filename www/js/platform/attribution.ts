/** Tells which link brought a member here. */
export interface Attribution {
  setUser(id: string): Promise<void>
  /** What follows is done by somebody else. */
  forgetUser(): Promise<void>
  /** The names say nothing about anybody's health. */
  sendEvent(name: string): void
  /** The link that has opened the app this time, once; nothing when it was opened without one. */
  takeLink(): Promise<OpenedLink | undefined>
}

export interface OpenedLink {
  /** What one of the service's own links carries. */
  data?: Record<string, unknown>
  /** The address of any other link. */
  otherAddress?: string
}

/** Without a client, which a build has to configure, links open the app and nothing more is known. */
export const attribution: { client?: Attribution } = {}
