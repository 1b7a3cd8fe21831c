import { Service } from '../../foundation/reactive.ts'
import type { Appointment } from '../account/careTeam.ts'
import { notBuiltYet } from '../core/notBuiltYet.ts'

/** Starts what the member has booked, from any card that shows it. */
export class AppointmentsService extends Service {
  /** By way of the agreements, the form before the session and a questionnaire that is due. */
  tappedAppointment(_appointment: Appointment): Promise<void> {
    return notBuiltYet()
  }
}
