import AgreementModal from '../../../views/careTeam/agreement.modal.vue'
import AgreementsModal from '../../../views/careTeam/agreements.modal.vue'
import CoachInfoModal from '../../../views/careTeam/coachInfo.modal.vue'
import CoachSelfScheduleModal from '../../../views/careTeam/coach-self-schedule.modal.vue'
import ConnectModal from '../../../views/careTeam/connect.modal.vue'
import InsecureEmailModal from '../../../views/careTeam/insecureEmail.modal.vue'
import PractitionerDetailsModal from '../../../views/careTeam/practitioner-details.modal.vue'
import ReviewCoachModal from '../../../views/careTeam/reviewCoach.modal.vue'
import { modal } from '../../overlays/modal.ts'
import { AgreementModalCtrl } from './agreementModalCtrl.ts'
import { AgreementsModalCtrl } from './agreementsModalCtrl.ts'
import { CoachInfoCtrl } from './coachInfoCtrl.ts'
import { CoachSelfScheduleModalCtrl } from './coachSelfScheduleCtrl.ts'
import { ConnectModalCtrl } from './connectModalCtrl.ts'
import { InsecureEmailModalCtrl } from './insecureEmailModalCtrl.ts'
import { PractitionerDetailsCtrl } from './practitionerDetailsCtrl.ts'
import { ReviewCoachCtrl } from './reviewCoachCtrl.ts'

export const agreements = modal(AgreementsModal, AgreementsModalCtrl)
export const agreement = modal(AgreementModal, AgreementModalCtrl)
export const connect = modal(ConnectModal, ConnectModalCtrl)
export const insecureEmail = modal(InsecureEmailModal, InsecureEmailModalCtrl)
export const reviewCoach = modal(ReviewCoachModal, ReviewCoachCtrl)
export const coachInfo = modal(CoachInfoModal, CoachInfoCtrl)
export const practitionerDetails = modal(PractitionerDetailsModal, PractitionerDetailsCtrl)
export const coachSelfSchedule = modal(CoachSelfScheduleModal, CoachSelfScheduleModalCtrl)
