import AgreementModal from '../../../views/careTeam/agreement.modal.vue'
import AgreementsModal from '../../../views/careTeam/agreements.modal.vue'
import ConnectModal from '../../../views/careTeam/connect.modal.vue'
import InsecureEmailModal from '../../../views/careTeam/insecureEmail.modal.vue'
import { modal } from '../../overlays/modal.ts'
import { AgreementModalCtrl } from './agreementModalCtrl.ts'
import { AgreementsModalCtrl } from './agreementsModalCtrl.ts'
import { ConnectModalCtrl } from './connectModalCtrl.ts'
import { InsecureEmailModalCtrl } from './insecureEmailModalCtrl.ts'

export const agreements = modal(AgreementsModal, AgreementsModalCtrl)
export const agreement = modal(AgreementModal, AgreementModalCtrl)
export const connect = modal(ConnectModal, ConnectModalCtrl)
export const insecureEmail = modal(InsecureEmailModal, InsecureEmailModalCtrl)
