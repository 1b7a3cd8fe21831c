/** What an organisation asks members to sign before its people look after them. */
export interface Agreement {
  id: number
  name: string
  description: string
  /** Markup. */
  agreementText: string
}

/** An organisation that waits for the member's signature. */
export interface PendingOrganizationAgreements {
  id: number
  organizationName: string
  /** Empty until the member has opened its agreements. */
  openedAt?: number | null
}

/** As it is signed, or with an empty signature only marked as opened. */
export interface UserAgreementEntry {
  agreementId: number
  signature: string
  practitionerId: number | null
  organizationId: number | null
  /** The server then connects the member with that practitioner. */
  connect?: true
  inviteCode?: string
}

/** What the window needs in which they are signed. */
export interface AgreementsToSign {
  agreements: Agreement[]
  /** For whom the member signs: a practitioner, or the organization as a whole. */
  practitionerId?: number
  organizationId?: number
  organizationName: string
  /** Signing connects the member with the practitioner. */
  shouldConnect?: boolean
  inviteCode?: string
  /** Opening them is news for the server. */
  shouldMarkAsViewed?: boolean
}
