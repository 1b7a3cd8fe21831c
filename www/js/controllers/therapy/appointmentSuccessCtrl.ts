import type { BookedAppointment } from '../../clientservices/therapy/modals.ts'
import { ModalCtrl } from '../../foundation/modalCtrl.ts'

/** Tells the member when they will meet whom. */
export class AppointmentSuccessCtrl extends ModalCtrl<BookedAppointment> {
  readonly practitioner = this.modalInstance.data.practitioner
  readonly startTime = this.modalInstance.data.startTime

  close() {
    this.modalInstance.data.close()
  }
}
