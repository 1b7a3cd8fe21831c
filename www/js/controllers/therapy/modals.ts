import AppointmentSuccess from '../../../views/therapy/therapy.appointment.success.modal.vue'
import TherapistDetails from '../../../views/therapy/therapy.upgrade.therapistDetails.modal.vue'
import { modal } from '../../overlays/modal.ts'
import { AppointmentSuccessCtrl } from './appointmentSuccessCtrl.ts'
import { TherapistDetailsCtrl } from './therapistDetailsCtrl.ts'

export const therapistDetails = modal(TherapistDetails, TherapistDetailsCtrl)
export const appointmentSuccess = modal(AppointmentSuccess, AppointmentSuccessCtrl)
