import { Service } from '../../foundation/reactive.ts'
import { createModal } from '../../overlays/createModal.ts'

/** Enrols a phone number for sign-in codes by SMS. */
export class MultiFactorAuthService extends Service {
  readonly MODAL_ID = 'MultiFactorAuthModal'

  /** Fulfilled once the number is confirmed. Rejects when the member closes it, or when it is open already. */
  openMFAModal(email?: string, enableClose = false, editMode = false) {
    const modal = createModal({
      modalId: this.MODAL_ID,
      ignoreStatusBar: true,
      hardwareBackButtonClose: enableClose,
      load: async () => (await import('../../controllers/account/multiFactorAuthModal.ts')).multiFactorAuth,
    })
    return modal.open({ email, enableClose, editMode })
  }
}
