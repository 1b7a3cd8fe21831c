/** What the server tells of the times that a coach or therapist has free. */
export interface ClinicianOpenSlots {
  /** Starts of appointments, as the server writes them: to be compared and sent back unchanged. */
  openSlots?: string[]
  /** Whether the member may book by themselves. */
  accountStatus?: {
    blocked: boolean
    permanentlyBlocked: boolean
    /** By the keys of `getUpperCaseLocale`. */
    reason: Record<string, string>
    endDate?: number | string
  }
  /** Who helps where nothing is free. The message is markup. */
  contact?: { email?: string; phone?: string; message?: string }
}

/** The server's reasons to refuse a time. */
export const REFUSED = {
  /** It is no longer free. */
  taken: 1044,
  /** The member is busy then. */
  conflict: 1045,
  /** On connecting, with status 404: the practitioner has not invited the member. */
  notInvited: 1019,
}
