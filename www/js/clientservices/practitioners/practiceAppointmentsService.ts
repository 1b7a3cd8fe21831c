/*
 * Reads and changes practitioners' appointments over HTTP. Lists come through `find`, except the
 * calendar's, which has the practitioner in its address. Changes to a single appointment or a
 * whole series use its id alone, while a change to one instance also sends the time that
 * identifies it.
 */
import { service, Service } from '../../foundation/reactive.ts'
import { t } from '../../texts.ts'
import { AuthHttp } from '../core/authHttp.ts'
import { CANCEL_REASONS, type EditedAppointment, type PracticeAppointment } from './practiceAppointment.ts'

/** The sessions of practitioners: theirs to plan, move and cancel. */
export class PracticeAppointmentsService extends Service {
  private readonly authHttp = service(AuthHttp)

  getAppointments(startTime?: number, endTime?: number, practitionerId?: number | string) {
    // Text such as '4' becomes the number 4. A missing id has to stay undefined, because
    // `Number(undefined)` is NaN.
    const clinicianId = practitionerId === undefined ? undefined : Math.trunc(Number(practitionerId))
    return this.find({ startTime, endTime, clinicianId })
  }

  getAppointmentsForClient(clientId: number, practitionerId?: number, forOrganization?: boolean) {
    return this.find({
      clientId,
      clinicianId: practitionerId,
      ...(forOrganization && { forOrganization }),
    })
  }

  /** Once fulfilled, the canceller ends the request. */
  getCalendarAppointments(
    startTime: number,
    endTime: number,
    practitionerId: number,
    canceller?: Promise<unknown>,
  ) {
    return this.authHttp.get<PracticeAppointment[]>(`/practitioner/${practitionerId}/appointments`, {
      params: { startTime, endTime },
      ...(canceller && { timeout: canceller }),
    })
  }

  createNewAppointment(appointment: PracticeAppointment) {
    return this.authHttp.post('/practitioner/appointments', appointment)
  }

  /** A single one, or the whole series. */
  editAppointment(appointment: EditedAppointment) {
    return this.authHttp.put(`/practitioner/appointments/${appointment.id}`, appointment)
  }

  cancelAppointment({ id, cancelReason }: EditedAppointment) {
    // Without a reason the parameter is undefined and the address ends at the id.
    return this.authHttp.delete(`/practitioner/appointments/${id}`, { params: { cancelReason } })
  }

  /** Replaces one instance of a series by this one, or cancels it. */
  createAppointmentException(appointment: EditedAppointment, isUpdating = false) {
    const path = `/practitioner/appointments/${appointment.id}`
    // An instance is identified by its own time, and `startTime` stands in when none is given.
    // `Number` turns a date into milliseconds: `new Date(500)` gives 500.
    const time = Number(appointment.exceptionTime ?? appointment.startTime)
    // The time travels as `exceptionTime` for a replacement but as `startTime` for a cancellation
    // below.
    if (isUpdating) return this.authHttp.put(path, appointment, { params: { exceptionTime: time } })
    const { cancelReason } = appointment
    return this.authHttp.delete(path, { params: { startTime: time, cancelReason } })
  }

  async getAppointmentNotifications(appointmentId: number, clientId: number) {
    const path = `/practitioner/appointments/${appointmentId}/clients/${clientId}/notifications`
    // Unwraps the response, so callers get the data itself, unlike with the other requests here.
    return (await this.authHttp.get(path)).data
  }

  newRoom(room: object) {
    return this.authHttp.post('/practitioner/rooms', room)
  }

  getCancelingReasons() {
    return CANCEL_REASONS.map((value) => ({ value, label: t(value) }))
  }

  /**
   * Filters left undefined do not show up in the address.
   */
  private find(params: Record<string, number | boolean | undefined>) {
    return this.authHttp.get<PracticeAppointment[]>('/practitioner/appointments', { params })
  }
}
