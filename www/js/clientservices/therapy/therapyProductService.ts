import { service, Service } from '../../foundation/reactive.ts'
import { shortTime, timeUntil } from '../../helpers/dates.ts'
import type { ConfirmOptions } from '../../overlays/popups.ts'
import { t } from '../../texts.ts'
import type { Appointment, ConnectionContext, Practitioner } from '../careTeam/careTeam.ts'
import { AuthHttp } from '../core/authHttp.ts'
import { DeviceService } from '../memberSession/deviceService.ts'
import { OverlayService } from '../shell/overlayService.ts'
import type { AppointmentTerms } from './appointmentTerms.ts'
import { therapistDetailsModal, type TherapistDetailsOptions } from './modals.ts'
import type { ClinicianOpenSlots } from './openings.ts'

type Id = Appointment['id']

/** Booking, moving and cancelling of appointments. What fails is left to the callers to tell. */
export class TherapyProductService extends Service {
  private readonly authHttp = service(AuthHttp)
  private readonly device = service(DeviceService)
  private readonly overlays = service(OverlayService)

  /** Also for an appointment that is to be moved: its own time then counts as free. */
  async getClinicianAppointmentOpenSlots(
    practitionerId: number,
    duration?: number | null,
    status?: string | null,
    appointmentId?: number | null,
  ) {
    const params = { practitionerId, duration, status, appointmentId }
    return (await this.authHttp.get<ClinicianOpenSlots>('/account/clinicians/open-slots/v2', { params })).data
  }

  lockAppointment(terms: AppointmentTerms, upgradeMethod?: string) {
    return this.authHttp.post<{ appointmentId: Id; connectionContext: ConnectionContext }>(
      '/appointments/lock/',
      {
        ...terms,
        connectionSource: upgradeMethod === 'selfPay' ? 'SELF_PAY' : 'VIA_INSURANCE',
        deviceInfo: this.device.deviceInfo,
      },
      { sets: 'held opening' },
    )
  }

  claimAppointment(appointmentId: Id) {
    return this.authHttp.post('/appointments/claim/', { appointmentId })
  }

  changeAppointmentTime(id: Id, startTime: string) {
    return this.authHttp.put(`/account/appointments/${id}`, { startTime })
  }

  /** Rejects without a reason when the member would rather leave it. */
  async changeAppointmentTimeConfirm(appointment: Appointment, startTime: string) {
    const buttons = { okText: t('MOVE_APPOINTMENT'), cancelText: t('CANCEL') }
    await this.confirm(appointment, 'UPDATE_TELEHEALTH_APPOINTMENT_CONFIRM', buttons, startTime)
    return this.changeAppointmentTime(appointment.id, startTime)
  }

  /** Also gives back an opening that is only held. */
  cancelAppointment(id: Id) {
    return this.authHttp.delete(`/account/appointments/${id}`, { sets: `appointment ${id}` })
  }

  async cancelAppointmentConfirm(appointment: Appointment) {
    await this.confirm(appointment, 'CANCEL_TELEHEALTH_APPOINTMENT_CONFIRM', {
      okText: t('YES_CANCEL'),
      okType: 'button-danger',
      cancelText: t('DONT_CANCEL'),
    })
    return this.cancelAppointment(appointment.id)
  }

  /** Who they are, and when they have time. Fulfilled once it is open. */
  async showTherapistDetailsModal(practitioner: Practitioner, options: TherapistDetailsOptions = {}) {
    await therapistDetailsModal.show({ practitioner, ...options })
  }

  /** The same, to move or cancel an appointment. */
  showTherapistScheduleModal(practitioner: Practitioner, appointment: Appointment) {
    return this.showTherapistDetailsModal(practitioner, { appointment, tab: 'schedule-tab' })
  }

  showTherapistScheduleModalAsCoach(coach: Practitioner, appointment: Appointment) {
    return this.showTherapistDetailsModal(coach, { appointment, tab: 'schedule-tab', isCoach: true })
  }

  closeTherapistDetailsModal() {
    return therapistDetailsModal.dismiss()
  }

  private async confirm(
    { startTime }: Appointment,
    question: 'UPDATE_TELEHEALTH_APPOINTMENT_CONFIRM' | 'CANCEL_TELEHEALTH_APPOINTMENT_CONFIRM',
    buttons: Pick<ConfirmOptions<never>, 'okText' | 'okType' | 'cancelText'>,
    newTime: string | number = startTime,
  ) {
    const isSoon = Math.abs(timeUntil(startTime, 'hours')) < 24
    const text = t(question, { time: shortTime(newTime) })
    const template = isSoon ? `${text} ${t(`${question}_NOTE`)}` : text
    if (!(await this.overlays.popup.confirm({ template, ...buttons }))) throw undefined
  }
}
