import type { Organization } from '../../www/js/clientservices/careTeam/careTeam.ts'

/** Robin's employer, which pays for the account and offers coaching. */
export const harbourBooks: Organization = {
  id: 701,
  organizationName: 'Harbour Books',
  additionalSelfScheduling: true,
  allowAppointmentIntakeUpdate: true,
  allowAppointmentFollowUpUpdate: true,
}

/** A practice of therapists. */
export const stillwaterCare: Organization = {
  id: 702,
  organizationName: 'Stillwater Care',
  additionalSelfScheduling: true,
  allowAppointmentIntakeUpdate: true,
  allowAppointmentFollowUpUpdate: true,
}
