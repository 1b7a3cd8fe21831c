import { service } from '../../foundation/reactive.ts'
import { t } from '../../texts.ts'
import { groupSessionEditModal } from '../sessions/modals.ts'
import { OverlayService } from '../shell/overlayService.ts'
import { TherapyProductService } from '../therapy/therapyProductService.ts'
import type { Appointment } from './careTeam.ts'

/** Opens the window in which the member moves or cancels it, or says why they cannot. */
export function rescheduleAppointment(appointment: Appointment): Promise<unknown> {
  const refusal = refusalOfChange(appointment)
  if (refusal !== undefined) return service(OverlayService).showAlert(refusal || t('GENERIC_ERROR'))
  const { appointmentType, practitioner } = appointment
  if (appointmentType === 'GROUP_SESSION') return groupSessionEditModal.show(appointment)
  const booking = service(TherapyProductService)
  if (appointmentType === 'COACHING')
    return booking.showTherapistScheduleModalAsCoach(practitioner!, appointment)
  return booking.showTherapistScheduleModal(practitioner!, appointment)
}

/** Why the organisation does not let the member change it: its own words, or an empty text. Nothing: it does. */
export function refusalOfChange({ appointmentType, selfSchedulingStatus, practitioner }: Appointment) {
  if (appointmentType !== 'TELETHERAPY') return undefined
  const { organization } = practitioner ?? {}
  const [isAllowed, refusal] =
    selfSchedulingStatus === 'INTAKE'
      ? [organization?.allowAppointmentIntakeUpdate, organization?.appointmentIntakeUpdateDenyMessage]
      : selfSchedulingStatus === 'FOLLOW_UP'
        ? [organization?.allowAppointmentFollowUpUpdate, organization?.appointmentFollowUpUpdateDenyMessage]
        : [false, organization?.appointmentDenyMessage]
  return isAllowed ? undefined : (refusal ?? '')
}
