import MultiFactorAuthModal from '../../../views/account/account.MFA.modal.vue'
import { modal } from '../../overlays/modal.ts'
import { MultiFactorAuthModalCtrl } from './multiFactorAuthModalCtrl.ts'

// Apart from the other modals of the account: the check of phone numbers is heavy.
export const multiFactorAuth = modal(MultiFactorAuthModal, MultiFactorAuthModalCtrl)
