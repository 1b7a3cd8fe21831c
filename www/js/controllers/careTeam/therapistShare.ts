import TherapistShare from '../../../views/careTeam/therapist.info.modal.vue'
import { modal } from '../../overlays/modal.ts'
import { TherapistShareCtrl } from './therapistShareCtrl.ts'

export const therapistShare = modal(TherapistShare, TherapistShareCtrl)
