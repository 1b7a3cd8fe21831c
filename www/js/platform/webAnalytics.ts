/** Counts screen views and events. It keeps no cookies, hides network addresses and sends over HTTPS only. */
export interface WebAnalytics {
  start(trackingCode: string, app: { name: string; version: string; deviceId?: string }): void
  setUser(id: string): void
  /** The page also goes with every later event. */
  showPage(page: string): void
  sendEvent(event: { category: string; action: string; label?: string }): void
}

/** Without a client, which a build has to configure, nothing is counted. */
export const webAnalytics: { client?: WebAnalytics } = {}
