/** Sends the member in-app messages and content cards. */
export interface Messaging {
  start(apiKey: string): void
  /** No messages until the next start: they would open over a video session. */
  stop(): void
  setUser(id: string, email: string): void
  logEvent(name: string): void
  /** For the client's own pushes. */
  setPushToken(token: string): void
  /** Sends at once what the client would keep for its next round. */
  flush(): void
}

/** The same service's cards for the feed. */
export interface ContentCardClient {
  /** Asks the service's server. */
  getContentCards(): Promise<ContentCard[]>
  logContentCardImpression(id: string): void
  logContentCardClicked(id: string): void
  logContentCardDismissed(id: string): void
  requestContentCardsRefresh(): void
}

/** Something to show in the feed. */
export interface ContentCard {
  id: string
  title?: string
  cardDescription?: string
  image?: string
  /** Seconds since 1970; 0 for never. */
  expiresAt?: number
  dismissed?: boolean
  /** Texts by name, or the same as JSON text. */
  extras?: string | Record<string, string>
}

/** Without a client, which a build has to configure, no messages arrive. */
export const messaging: { client?: Messaging; cards?: ContentCardClient } = {}
