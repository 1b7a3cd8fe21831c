import { service, Service } from '../../foundation/reactive.ts'
import type { Appointment, Practitioner } from '../careTeam/careTeam.ts'
import { AuthHttp } from '../core/authHttp.ts'
import { notAvailable } from '../core/notAvailable.ts'

export interface ClinicianOpenSlots {
  /** Starts of appointments, as the server writes them: to be compared and sent back unchanged. */
  openSlots?: string[]
  accountStatus?: {
    blocked: boolean
    permanentlyBlocked: boolean
    /** By the keys of `getUpperCaseLocale`. */
    reason: Record<string, string>
    endDate?: number | string
  }
  contact?: { email?: string; phone?: string; message?: string }
}

/** Booking, moving and cancelling of appointments. */
export class TherapyProductService extends Service {
  private readonly authHttp = service(AuthHttp)

  async getClinicianAppointmentOpenSlots(
    practitionerId: number,
    duration?: number,
    status?: string,
    appointmentId?: number,
  ) {
    const params = { practitionerId, duration, status, appointmentId }
    return (await this.authHttp.get<ClinicianOpenSlots>('/account/clinicians/open-slots/v2', { params })).data
  }

  /** Who they are, and when they have time. */
  showTherapistDetailsModal(practitioner: Practitioner): Promise<void>
  showTherapistDetailsModal() {
    return notAvailable()
  }

  /** The same, to move or cancel an appointment. */
  showTherapistScheduleModal(practitioner: Practitioner, appointment: Appointment): Promise<void>
  showTherapistScheduleModal() {
    return notAvailable()
  }

  showTherapistScheduleModalAsCoach(coach: Practitioner, appointment: Appointment): Promise<void>
  showTherapistScheduleModalAsCoach() {
    return notAvailable()
  }
}
