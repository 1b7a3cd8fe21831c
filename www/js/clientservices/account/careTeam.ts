import type { HomeworkRequest } from '../activities/homeworkService.ts'

export interface Organization {
  id: number
  organizationName: string
}

/** A coach or clinician. */
export interface Practitioner {
  id: number
  firstName: string
  lastName: string
  coach: boolean
  organizationId: number
  organization: Organization
}

/** The member's ties to the care team. */
export interface ConnectionContext {
  practitioners?: Practitioner[]
  /** Invited and not yet connected. */
  invitedPractitioners?: Practitioner[]
  authorizations?: unknown[]
  homeworkRequests?: HomeworkRequest[]
  resourceContent?: unknown
}

export interface Appointment {
  id: number
  appointmentType: 'TELETHERAPY' | 'COACHING' | 'GROUP_SESSION' | 'IN_PERSON'
}

export interface AppointmentContext {
  appointments?: Appointment[]
}
