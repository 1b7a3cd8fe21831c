import { US_STATES } from '../../helpers/usStates.ts'

/** What a therapist or coach has to know before a session. */
export interface AppointmentDetails {
  appointmentId: number
  address: string
  city: string
  state: string
  zipcode: string
  phoneNumber: string
  emergencyContactName: string
  emergencyContactPhoneNumber: string
  emergencyContactRelationship: string
  /** Null: the appointment asks for none. */
  telemedicineServicesConsent: boolean | null
}

/** What the member told the last time. */
export interface LastDetails extends Omit<
  AppointmentDetails,
  'appointmentId' | 'telemedicineServicesConsent'
> {
  privacyPolicy: boolean
}

/** Sessions reach American Samoa too. */
export const STATES = [...Object.keys(US_STATES), 'AS'].sort()
