import { service } from '../../foundation/reactive.ts'
import { groupSessionEditModal } from '../sessions/modals.ts'
import { TherapyProductService } from '../therapy/therapyProductService.ts'
import type { Appointment } from './careTeam.ts'

/** Opens the window in which the member moves or cancels it. */
export function rescheduleAppointment(appointment: Appointment): Promise<unknown> {
  const { appointmentType, practitioner } = appointment
  if (appointmentType === 'GROUP_SESSION') return groupSessionEditModal.show(appointment)
  const booking = service(TherapyProductService)
  if (appointmentType === 'COACHING')
    return booking.showTherapistScheduleModalAsCoach(practitioner!, appointment)
  return booking.showTherapistScheduleModal(practitioner!, appointment)
}
