import type { AccountRole } from '../account/accountUser.ts'
import type { HomeworkRequest } from '../activities/homeworkRequest.ts'

export interface Organization {
  id: number
  organizationName: string
  /** Members who are connected already may still book. */
  additionalSelfScheduling?: boolean
  /** Whether the member may move a first, and a later, appointment; the messages say why not. */
  allowAppointmentIntakeUpdate?: boolean
  allowAppointmentFollowUpUpdate?: boolean
  appointmentIntakeUpdateDenyMessage?: string
  appointmentFollowUpUpdateDenyMessage?: string
  appointmentDenyMessage?: string
}

/** A coach or clinician. */
export interface Practitioner {
  id: number
  /** Who they are in chats, and as the sender of homework. */
  userId: number
  firstName: string
  lastName: string
  /** The last name may be shown in full. */
  displayFullName?: boolean
  fullName?: string
  title?: string
  photoUrl?: string
  coach: boolean
  /** Therapists hold PRACTITIONER. */
  roles?: AccountRole[]
  /** Some work for themselves, and have neither. */
  organizationId?: number
  organization?: Organization
  /** Of the practice. */
  location?: { address?: string; city?: string; state?: string }
  /** Markup. */
  statement?: string
  fees?: string
  specialties?: { specialty: string }[]
  languages?: { language: string }[]
  orientations?: { orientation: string }[]
  /** The first time that is free, in milliseconds since 1970 or as a text. */
  nextAvailableAppointmentDate?: number | string
}

/** An organisation asks the member to allow it something. */
export interface HipaaAuthorization {
  id: number
  /** To connect, to go on keeping the member's data, or another one: to use what is known of their health. */
  authorizationType: 'CONSENT_ONLY' | 'DATA_RETENTION' | (string & {})
  /** Markup. */
  authorizationText: string
  organizationId: number
  authorizedAt?: number
  deniedAt?: number
}

/** The member's ties to the care team. */
export interface ConnectionContext {
  practitioners?: Practitioner[]
  /** Invited and not yet connected. */
  invitedPractitioners?: Practitioner[]
  authorizations?: HipaaAuthorization[] | undefined
  homeworkRequests?: HomeworkRequest[]
  /** Markup that the care team wrote for the member. */
  resourceContent?: string
}

export interface Appointment {
  id: number
  appointmentType: 'TELETHERAPY' | 'COACHING' | 'GROUP_SESSION' | 'IN_PERSON'
  /** Milliseconds since 1970. */
  startTime: number
  endTime?: number
  /** In minutes. */
  duration: number
  /** What the practitioner needs beyond it. */
  internalDuration?: number
  /** Present in the appointment context. */
  practitioner?: Practitioner
  /** The video room of a one-to-one appointment. */
  roomId?: string
  /** That of a group session; present in the feed's copies. */
  room?: { roomType: 'TWILIO' | 'TOKBOX'; groupId: number }
  /** The journey's day that a group session belongs to. */
  pathDayId?: number
  attendees?: { host: boolean; practitionerId?: number; accountId?: number }[]
  selfSchedulingStatus?: 'INTAKE' | 'FOLLOW_UP'
  /** The form before the session asks for the member's consent. */
  appointmentConsent?: boolean
  /** Whom a practitioner meets there. */
  client?: { account: { id: number } }
  /** It comes again every so many days, until it is cancelled. */
  repeating?: boolean
  intervalDays?: number
  cancelTime?: number | null
  exceptions?: { startTime: number }[]
}

export interface AppointmentContext {
  appointments?: Appointment[]
}
