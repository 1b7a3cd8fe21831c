import type { AssessmentScore } from '../assessments/assessments.ts'
import type { HabitDataEntry } from '../habits/habit.ts'
import type { ClientChart } from './chart.ts'
import type { MoodPoint } from './moodChart.ts'

/** Somebody whom a practitioner looks after, as the practitioner sees them. */
export interface PractitionerClient {
  id: number
  accountId: number
  /** Who they are as a member. */
  clientId: number
  userId?: number | null
  status: 'INVITED' | 'CONNECTED' | 'DISCONNECTED'
  /** The chat with the practitioner. */
  clientGroupId?: number
  account: ClientAccount
  /** What another system calls them. */
  ntstClientId?: string | null
  emailEditable?: boolean
  clientLocation?: ClientLocation | null
  therapyLocation?: ClientLocation | null
  clientLocationAddress?: string
  clientLocationState?: string
  /** Of the therapy's location. */
  address?: string
  state?: string
  phoneNumber?: string | null
  emergencyContactName?: string
  emergencyContactPhoneNumber?: string
  emergencyContactRelationship?: string
  connectionSource?: 'INVITE_CODE' | 'SELF_PAY' | 'VIA_INSURANCE'
  practitioner?: { practitionerId: number }
  practitionerId?: number
  createdAt?: number
  fullName?: string
  moodData?: HabitDataEntry[]
  assessmentRequests?: ClientAssessmentRequest[]
  /** Added here. */
  moodChart?: ClientChart<MoodPoint>
  lastAssessment?: ClientAssessmentRequest | undefined
  firstAssessment?: number | undefined
}

export interface ClientAccount {
  id: number
  firstName: string
  lastName: string
  email: string | null
  createdAt: number
  birthDate: number | null
  phone: string | null
  gender: string | null
  birthDateFormatted?: string | null
}

/** The country by its English name. */
export interface ClientLocation {
  id?: number | null
  address: string | null
  city: string | null
  county: string | null
  state: string | null
  postalCode: string | null
  country: string | null
  phone?: string | null
}

export interface ClientAssessmentRequest {
  id: number
  assessmentId: number
  userAssessment?: ClientAssessment
}

export interface ClientAssessment {
  status?: string | null
  finishedAt?: number | null
  scores?: (AssessmentScore & { scoreType?: string })[]
}

/** What the form of a client holds and sends. */
export interface EditedClient {
  id?: number
  userId: number | null
  account: {
    id?: number
    firstName?: string
    lastName?: string
    email?: string | null
    ntstClientId: string | null
    birthDate: number | null
    phone: string | null
    gender: string | null
    emailEditable?: boolean
  }
  /** Goes with the invitation. */
  message: string
  sendEmail: boolean
  clientLocation: ClientLocation
  therapyLocation: ClientLocation
  /** Who is to look after a new client. */
  practitionerId?: number | null
}

/** Who can be named in the chat of a client's care team. */
export interface CareTeamMember {
  firstName: string
  lastName: string
  title: string
  practitionerId: number
  photoUrl?: string
}
