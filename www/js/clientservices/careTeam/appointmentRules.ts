import type { Appointment, Practitioner } from './careTeam.ts'

const MINUTE = 60_000
/** So long before a first session with a coach, its time can still be changed. */
const COACH_IS_READY = 45 * MINUTE

/** Those that are still to come, earliest first. A series goes on until it is cancelled. */
export function upcomingAppointments(appointments: readonly Appointment[] = []) {
  return appointments
    .filter(({ repeating, cancelTime }) => !repeating || !cancelTime || cancelTime > Date.now())
    .sort((one, other) => one.startTime - other.startTime)
}

/** Whose picture and name stand on the card. On an offer that is the member's own coach, where the host is a stranger. */
export function careTeamMember(appointment: Appointment, practitioners: Practitioner[], isAd: boolean) {
  const host = hostOf(appointment)
  return (
    practitioners.find(({ id }) => id === host) ??
    (isAd && appointment.appointmentType === 'GROUP_SESSION'
      ? practitioners.find(({ coach }) => coach)
      : undefined) ??
    appointment.practitioner
  )
}

/** The practitioner's id. */
export function hostOf({ attendees = [] }: Appointment) {
  return attendees.find(({ host }) => host)?.practitionerId
}

export function offersChange(appointment: Appointment) {
  const { appointmentType, selfSchedulingStatus, startTime } = appointment
  if (appointmentType === 'COACHING')
    return selfSchedulingStatus === 'INTAKE' && startTime - Date.now() > COACH_IS_READY
  return appointmentType === 'GROUP_SESSION' || (appointmentType === 'TELETHERAPY' && !!selfSchedulingStatus)
}
