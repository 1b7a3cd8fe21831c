import DeleteAccountModal from '../../../views/account/account.deleteAccount.modal.vue'
import EditEmailModal from '../../../views/account/account.editEmail.modal.vue'
import InsecureDeviceModal from '../../../views/account/account.insecureDevice.modal.vue'
import PasscodeModal from '../../../views/account/account.passcode.modal.vue'
import TwoFactorModal from '../../../views/account/account.2fa.modal.vue'
import UpdateEmailModal from '../../../views/account/account.updateEmail.modal.vue'
import UpdateNicknameModal from '../../../views/account/account.updateNickname.modal.vue'
import UpdatePasswordModal from '../../../views/account/account.updatePassword.modal.vue'
import ValidateEmailModal from '../../../views/account/account.validateEmail.modal.vue'
import { modal } from '../../overlays/modal.ts'
import { DeleteAccountModalCtrl } from './deleteAccountModalCtrl.ts'
import { EmailDirectionsModalCtrl } from './emailDirectionsModalCtrl.ts'
import { EmailModalCtrl } from './emailModalCtrl.ts'
import { EmailValidationModalCtrl } from './emailValidationModalCtrl.ts'
import { InsecureDeviceModalCtrl } from './insecureDeviceModalCtrl.ts'
import { NewPasscodeCtrl } from './newPasscodeCtrl.ts'
import { NicknameModalCtrl } from './nicknameModalCtrl.ts'
import { PasscodeLockCtrl } from './passcodeLockCtrl.ts'
import { TwoFactorModalCtrl } from './twoFactorModalCtrl.ts'
import { UpdatePasswordModalCtrl } from './updatePasswordModalCtrl.ts'

export const twoFactor = modal(TwoFactorModal, TwoFactorModalCtrl)
export const updatePassword = modal(UpdatePasswordModal, UpdatePasswordModalCtrl)
export const deleteAccount = modal(DeleteAccountModal, DeleteAccountModalCtrl)
export const nickname = modal(UpdateNicknameModal, NicknameModalCtrl)
export const email = modal(EditEmailModal, EmailModalCtrl)
export const emailDirections = modal(UpdateEmailModal, EmailDirectionsModalCtrl)
export const insecureDevice = modal(InsecureDeviceModal, InsecureDeviceModalCtrl)
export const emailValidation = modal(ValidateEmailModal, EmailValidationModalCtrl)
export const passcodeLock = modal(PasscodeModal, PasscodeLockCtrl)
export const newPasscode = modal(PasscodeModal, NewPasscodeCtrl)
