/*
 * Takes a cancellation from the question to the changed schedule. Asking copies the appointment,
 * notes whether one instance or the whole is meant, and has the host open the modal. Confirming
 * closes the modal, sends the matching request and, once that succeeds, tells the other screens by
 * events. It shares the form's controller, whose errors it clears first and whose modal it closes
 * last.
 */
import type {
  PracticeAppointment,
  EditedAppointment,
} from '../../clientservices/practitioners/practiceAppointment.ts'
import { PracticeAppointmentsService } from '../../clientservices/practitioners/practiceAppointmentsService.ts'
import { Controller } from '../../foundation/controller.ts'
import { broadcast } from '../../foundation/events.ts'
import { service } from '../../foundation/reactive.ts'
import type { TextKey } from '../../texts.ts'
import type { AppointmentFormCtrl } from './appointmentFormCtrl.ts'
import type { ClientsCtrl } from './clientsCtrl.ts'

/** The screen that asks whether, and why. */
export interface CancellationHost {
  readonly clients: ClientsCtrl
  /** Opens `CancelAppointmentModal`. */
  openCancelAppointmentModal(): void
  closeCancelAppointmentModal(): Promise<unknown>
}

/** Cancels a session, a series, or one instance of it. */
export class AppointmentCancellationCtrl extends Controller {
  private readonly appointments = service(PracticeAppointmentsService)
  private readonly host: CancellationHost
  private readonly form: AppointmentFormCtrl
  readonly cancelingReasons = this.appointments.getCancelingReasons()
  /** The question chooses its `cancelReason`. */
  editAppointment?: EditedAppointment
  /** Only one instance of a series goes. */
  isAppointmentException = false
  templateText: TextKey = 'CANCEL_APPOINTMENT_TEXT'

  constructor(host: CancellationHost, form: AppointmentFormCtrl) {
    super()
    this.host = host
    this.form = form
  }

  cancelAppointment(appointment: PracticeAppointment) {
    this.ask(appointment, false)
  }

  createException(appointment: PracticeAppointment) {
    this.ask(appointment, true)
  }

  closeCancelAppointmentModal() {
    return this.host.closeCancelAppointmentModal()
  }

  async confirmCancelAppointmentModal() {
    // Both are read before the wait, since a new question asked meanwhile would replace them.
    const { isAppointmentException, editAppointment } = this
    const appointment = editAppointment!
    await this.host.closeCancelAppointmentModal()
    this.isAppointmentException = false
    try {
      if (isAppointmentException)
        await this.appointments.createAppointmentException(withoutSeconds(appointment))
      else await this.appointments.cancelAppointment(appointment)
    } catch {
      // The session still stands in the schedule.
      return
    }
    const { repeating } = appointment
    // For one instance `repeating` is left out, so a listener does not take the whole series for
    // cancelled.
    broadcast(
      'event:appointmentCancelled',
      isAppointmentException ? { appointment } : { appointment, repeating },
    )
    broadcast('event:reloadActiveStatusClients')
    void this.host.clients.refreshClients()
    // The question may have been asked from the open form, which would go on showing a cancelled
    // appointment.
    if (this.form.isOpen) await this.form.closeEditAppointmentModal()
  }

  private ask(appointment: PracticeAppointment, isOneInstance: boolean) {
    this.form.clearErrors()
    // A copy, so the reason chosen in the modal does not end up on the schedule's own object.
    this.editAppointment = { ...appointment }
    this.isAppointmentException = isOneInstance
    // A repeating appointment gets the text for a series only when all of it goes; one instance is
    // worded like a single session.
    const isSeries = appointment.repeating && !isOneInstance
    this.templateText = isSeries ? 'CANCEL_REPEATING_APPOINTMENT_TEXT' : 'CANCEL_APPOINTMENT_TEXT'
    this.host.openCancelAppointmentModal()
  }
}

/**
 * Puts the start on the full minute: 10:00:42 becomes 10:00:00. The given appointment keeps its
 * own date.
 */
function withoutSeconds(appointment: EditedAppointment) {
  const startTime = new Date(appointment.startTime)
  startTime.setSeconds(0, 0)
  return { ...appointment, startTime }
}
