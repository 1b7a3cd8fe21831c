import { broadcast } from '../../foundation/events.ts'
import { Service, service } from '../../foundation/reactive.ts'
import { createModal } from '../../overlays/createModal.ts'
import { plainStore } from '../../platform/plainStore.ts'
import { AccountService } from './accountService.ts'
import { PreferencesService } from './preferencesService.ts'

/** Enrols a phone number for sign-in codes by SMS. */
export class MultiFactorAuthService extends Service {
  readonly MODAL_ID = 'MultiFactorAuthModal'
  readonly TWO_FACTOR_SMS_PROMPT_EVENT = 'event:accountSMSPrompt'
  /** In the plain store while a changed phone number waits for its code. */
  readonly PHONE_NUMBER_UPDATE_KEY = 'phone_number_updated'

  /** Asks members without codes by SMS to enrol: after each sign-in, and whenever their data arrives. */
  promptForMFA(onAccountCreation = false, onAccountSignIn = false) {
    // Onboarding asks new members itself when it ends.
    const isDue = !onAccountCreation && service(PreferencesService).hasCompletedOnboarding()
    if (!isDue || service(AccountService).accountUser.user?.twoFactor === 'sms') return
    if (onAccountSignIn || !this.hasUpdatedPhoneNumber()) broadcast(this.TWO_FACTOR_SMS_PROMPT_EVENT)
  }

  hasUpdatedPhoneNumber() {
    return !!plainStore.get(this.PHONE_NUMBER_UPDATE_KEY)
  }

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
