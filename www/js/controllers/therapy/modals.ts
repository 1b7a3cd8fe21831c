import AppointmentSuccess from '../../../views/therapy/therapy.appointment.success.modal.vue'
import TherapyUnavailable from '../../../views/therapy/therapy.unavailable.modal.vue'
import TherapyUpgrade from '../../../views/therapy/upgrade/therapy.upgrade.modal.vue'
import TherapistDetails from '../../../views/therapy/therapy.upgrade.therapistDetails.modal.vue'
import { modal } from '../../overlays/modal.ts'
import { AppointmentSuccessCtrl } from './appointmentSuccessCtrl.ts'
import { TherapistDetailsCtrl } from './therapistDetailsCtrl.ts'
import { TherapyUnavailableModalCtrl } from './therapyUnavailableModalCtrl.ts'
import { TherapyUpgradeModalCtrl } from './therapyUpgradeModalCtrl.ts'

export const therapyUpgrade = modal(TherapyUpgrade, TherapyUpgradeModalCtrl)
export const therapyUnavailable = modal(TherapyUnavailable, TherapyUnavailableModalCtrl)
export const therapistDetails = modal(TherapistDetails, TherapistDetailsCtrl)
export const appointmentSuccess = modal(AppointmentSuccess, AppointmentSuccessCtrl)
