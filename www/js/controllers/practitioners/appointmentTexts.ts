/*
 * Turns appointment data into short texts: when a session is, what type it has and how often it
 * recurs. A type or interval that is not found gives undefined.
 */
import { AppointmentsService } from '../../clientservices/careTeam/appointmentsService.ts'
import type { Appointment } from '../../clientservices/careTeam/careTeam.ts'
import type { PracticeAppointment } from '../../clientservices/practitioners/practiceAppointment.ts'
import { service } from '../../foundation/reactive.ts'
import { formatDate } from '../../helpers/dates.ts'
import { hasText, t } from '../../texts.ts'

/** Such as "Monday, 3/8 at 2:30PM EST (60m)". */
export function getFormattedApptTime(appointment: PracticeAppointment) {
  const { startTime, duration, appointmentType } = appointment
  // A blocked slot is settled first, without asking the service. A session that can be started
  // reads "Now, 3/8" instead of "Monday, 3/8".
  const isOpen =
    appointmentType !== 'BLOCKED' &&
    service(AppointmentsService).canStartAppointment({
      ...appointment,
      startTime: Number(startTime),
    } as Appointment)
  const day = isOpen ? `Now, ${formatDate(startTime, 'M/D')}` : formatDate(startTime, 'dddd, M/D')
  return `${day} at ${formatDate(startTime, 'h:mmA z')} (${duration}m)`
}

export function getAppointmentTypeDisplay(type: string) {
  // Even a listed type gives undefined when hasText finds no text for it.
  const isNamed = ['TELETHERAPY', 'IN_PERSON', 'GROUP_SESSION'].includes(type)
  return isNamed && hasText(type) ? t(type) : undefined
}

export function getRecurringDislpay(days: number, options: readonly { value: number; display: string }[]) {
  return options.find(({ value }) => value === days)?.display
}
