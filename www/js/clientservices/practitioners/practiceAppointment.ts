import type { Appointment } from '../careTeam/careTeam.ts'
import type { PractitionerClient } from './client.ts'

/** A kind of care, with the sessions that belong to it. */
export interface ProgramType {
  id: number
  programTypeDetails?: ProgramTypeDetail[]
}

export interface ProgramTypeDetail {
  id: number
  carePath: { name: string }
  appointmentType: { name: string }
  /** In minutes. */
  duration: number
  internalTime: number
}

/** What a practitioner can be told of somebody who takes part. */
export interface Attendee {
  id?: number
  appointmentId?: number
  accountId?: number
  practitionerId?: number | undefined
  host: boolean
  createdAt?: number
}

type Changed = 'appointmentType' | 'startTime' | 'endTime' | 'duration' | 'client' | 'attendees'

/** A session, a series of them, or blocked time, as practitioners plan it. Times that a form sets are dates. */
export interface PracticeAppointment extends Partial<Omit<Appointment, Changed>> {
  appointmentType: Appointment['appointmentType'] | 'BLOCKED'
  startTime: number | Date
  endTime?: number | Date
  duration: number | string
  attendees?: Attendee[]
  /** The length of a series in weeks. */
  recurringPeriodEnd?: number | null
  cancelReason?: CancelReason | null
  reason?: string | null
  description?: string
  creatorId?: number | undefined
  programTypeId?: number
  programTypeDetailId?: number
}

/** What the form adds. An edit sends it along. */
export interface EditedAppointment extends PracticeAppointment {
  programType?: ProgramType | null
  programTypeDetail?: ProgramTypeDetail | null
  client?: PractitionerClient
  /** That of their account. */
  clientId?: number
  /** Which instance of a series it is about. */
  exceptionTime?: number | Date
  /** The whole series changes. */
  changeAppointment?: boolean
  tz?: string
  set?: boolean
  disallowCancel?: boolean
}

export const CANCEL_REASONS = [
  'CLINICIAN_NOT_LICENSED_IN_STATE',
  'CLINICIAN_UNPLANNED_ABSENCE',
  'CANCELED_GREATER_THAN_24_HOURS',
  'CANCELED_LESS_THAN_24_HOURS',
  'CLIENT_NO_SHOW',
  'RESCHEDULED_GREATER_THAN_24_HOURS',
  'RESCHEDULED_LESS_THAN_24_HOURS',
  'CLIENT_EMERGENCY',
  'CLINICIAN_TECHNOLOGY',
  'CLIENT_TECHNOLOGY',
  'BILLING_AND_ADMINISTRATIVE',
  'INSURANCE_INACTIVE_OR_NON_PARTICIPATING',
] as const
export type CancelReason = (typeof CANCEL_REASONS)[number]
