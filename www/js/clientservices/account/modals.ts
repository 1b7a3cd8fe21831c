/*
 * Declares the account windows as handles made by createModal, each with a load function that
 * picks its part out of one shared controllers module. That module comes by dynamic import, so
 * importing a handle from here does not pull the controllers in. The windows differ in their id,
 * in how they treat the status bar and in whether the hardware back button is kept from closing
 * them.
 */
import { createModal } from '../../overlays/createModal.ts'

/**
 * An imported module is kept by the module system, so later calls get the same one without running
 * it again.
 */
const load = () => import('../../controllers/account/modals.ts')

export const twoFactorModal = createModal({
  modalId: 'modal2FA',
  ignoreStatusBar: true,
  load: async () => (await load()).twoFactor,
})

export const updatePasswordModal = createModal({
  modalId: 'updatePasswordModal',
  ignoreStatusBar: true,
  load: async () => (await load()).updatePassword,
})

export const insecureDeviceModal = createModal({
  modalId: 'InsecureDeviceModal',
  ignoreStatusBar: true,
  hardwareBackButtonClose: false,
  load: async () => (await load()).insecureDevice,
})

export const deleteAccountModal = createModal({
  modalId: 'DeleteAccountModal',
  ignoreStatusBar: true,
  load: async () => (await load()).deleteAccount,
})

export const nicknameModal = createModal({
  modalId: 'UpdateNicknameModal',
  ignoreStatusBar: true,
  load: async () => (await load()).nickname,
})

export const emailModal = createModal({
  modalId: 'EditEmailModal',
  ignoreStatusBar: true,
  load: async () => (await load()).email,
})

export const emailDirectionsModal = createModal({
  modalId: 'UpdateEmailModal',
  load: async () => (await load()).emailDirections,
})

/** For members who want something that only goes with a confirmed e-mail address. */
export const emailValidationModal = createModal({
  modalId: 'EmailValidationModal',
  ignoreStatusBar: true,
  load: async () => (await load()).emailValidation,
})

const passcodePad = {
  // The lock and the pad that sets a code share the id, so that never both are open.
  modalId: 'PasscodeModal',
  ignoreStatusBar: true,
  isLock: true,
  hardwareBackButtonClose: false,
}

/**
 * The shared settings are spread first, so one added below with the same name would win over them.
 */
export const passcodeLock = createModal({
  ...passcodePad,
  animation: 'none',
  load: async () => (await load()).passcodeLock,
})

export const newPasscode = createModal({
  ...passcodePad,
  load: async () => (await load()).newPasscode,
})
