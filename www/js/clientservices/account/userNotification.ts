/** What the member has not seen yet. The counts drive the badges of the tabs. */
export interface UserNotification {
  systemNotification?: SystemNotification
  /** The care team shared documents that the member has not opened. */
  newDocuments?: boolean
  postNotifications?: Record<string, unknown>
  groupNotifications?: Record<string, unknown>
  communityNotificationCount?: number
  groupNotificationCount?: number
}

export interface SystemNotification {
  id: number
  type: string
  htmlHeading: string
  htmlBody: string
}

/** A message to this member alone, shown until it is read. */
export interface AccountMessage {
  id: number
  message: string
}
