/** The signed-in member as the server describes them. Empty while nobody is signed in. */
export interface AccountUser {
  userId?: number
  user?: User
  account?: PersonalDetails
  /** Present for coaches and clinicians. */
  practitioner?: { id: number; firstName: string; lastName: string; photoUrl?: string }
  passwordChangeRequired?: boolean
}

/** Who signs in, and how others see them. */
export interface User {
  id: number
  email: string
  emailVerifiedAt?: number | null
  /** Only on the phone: the mail that asks for a proof of the address has been sent. */
  confirmationEmailSent?: boolean
  phone?: string | null
  phoneVerifiedAt?: number | null
  twoFactor: TwoFactor
  /** The account holds protected health information. */
  phi?: boolean
  roles?: AccountRole[]
  /** From the sign-up; used in greetings. */
  name: string
  /** Shown in communities. */
  publicName?: string
  /** The server made the public name up. */
  generatedName?: boolean
  avatar?: string | null
  /** The service's own account. */
  hollbrin?: boolean
  /** May not post or comment in communities. */
  banned?: boolean
  personalGroupId?: number
  createdAt: number
  createdAtStr: string
  /** Four digits when it comes from the server; a digest of them as the device holds it. */
  passcode?: string | null
}

export type TwoFactor = 'email' | 'sms' | 'off'

export interface PersonalDetails {
  id: number
  firstName?: string
  lastName?: string
  /** Milliseconds since 1970. */
  birthDate?: number | null
  gender?: string | null
  phone?: string | null
  location?: {
    address?: string
    city?: string
    state?: string
    postalCode?: string
    country?: string
  } | null
  sponsorOrganizationId?: number | null
  sponsorName?: string | null
  /** "EMAIL_MATCHING": granted because of the member's address. */
  upgradeType?: string | null
  memberId?: string | null
  groupPolicyId?: string | null
  insuranceCarrierId?: number | null
}

export const ACCOUNT_ROLES = {
  ADMIN: 'ADMIN',
  PRACTITIONER: 'PRACTITIONER',
  CLINICIAN_SCHEDULER: 'CLINICIAN_SCHEDULER',
  COACH: 'COACH',
  BACKEND_COACH: 'BACKEND_COACH',
  COACH_MANAGER: 'COACH_MANAGER',
} as const

export type AccountRole = keyof typeof ACCOUNT_ROLES
