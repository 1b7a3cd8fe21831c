import { Service } from '../../foundation/reactive.ts'
import type { Appointment } from '../account/careTeam.ts'
import { notAvailable } from '../core/notAvailable.ts'

/** Starts what the member has booked, from any card that shows it. */
export class AppointmentsService extends Service {
  /** By way of the agreements, the form before the session and a questionnaire that is due. */
  tappedAppointment(appointment: Appointment): Promise<void>
  tappedAppointment() {
    return notAvailable()
  }
}
