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

/** The states, the District of Columbia and four territories. */
export const STATES = (
  'AK AL AR AS AZ CA CO CT DC DE FL GA GU HI IA ID IL IN KS KY LA MA MD ME MI MN MO MS MT NC ND NE NH NJ NM NV NY ' +
  'OH OK OR PA PR RI SC SD TN TX UT VA VI VT WA WI WV WY'
).split(' ')
