/** Sends the member in-app messages and content cards. */
export interface Messaging {
  start(apiKey: string): void
  setUser(id: string, email: string): void
  logEvent(name: string): void
  /** For the client's own pushes. */
  setPushToken(token: string): void
  /** Sends at once what the client would keep for its next round. */
  flush(): void
}

/** Without a client, which a build has to configure, no messages arrive. */
export const messaging: { client?: Messaging } = {}
