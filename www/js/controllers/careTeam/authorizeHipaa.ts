import AuthorizeHipaa from '../../../views/careTeam/account.authorizeHIPAA.modal.vue'
import { modal } from '../../overlays/modal.ts'
import { AuthorizeHipaaCtrl } from './authorizeHipaaCtrl.ts'

export const authorizeHipaa = modal(AuthorizeHipaa, AuthorizeHipaaCtrl)
