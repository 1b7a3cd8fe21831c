import Edit from '../../../views/sessions/groupSession.edit.modal.vue'
import Signup from '../../../views/sessions/groupSession.signup.modal.vue'
import Telehealth from '../../../views/sessions/telehealth.form.modal.vue'
import { modal } from '../../overlays/modal.ts'
import { GroupSessionEditModalCtrl } from './groupSessionEditModalCtrl.ts'
import { GroupSessionSignupModalCtrl } from './groupSessionSignupModalCtrl.ts'
import { TelehealthFormModalCtrl } from './telehealthFormModalCtrl.ts'

export const edit = modal(Edit, GroupSessionEditModalCtrl)
export const signup = modal(Signup, GroupSessionSignupModalCtrl)
export const telehealth = modal(Telehealth, TelehealthFormModalCtrl)
