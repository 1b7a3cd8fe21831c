import { PreferencesService } from '../../clientservices/account/preferencesService.ts'
import { Reactive, service } from '../../foundation/reactive.ts'

/** What e-mails and pushes may say about the member's health. Each choice is saved at once. */
export class PhiPreferences extends Reactive {
  private readonly preferences = service(PreferencesService)

  get insecureEmail() {
    return this.preferences.getUserPreference('receive_phi_in_email') === 'true'
  }

  get insecurePushes() {
    return this.preferences.getUserPreference('receive_phi_in_pushes') === 'true'
  }

  updateInsecureEmailPreference(isAllowed: boolean) {
    return this.preferences.setUserPreference('receive_phi_in_email', isAllowed)
  }

  updateInsecurePushPreference(isAllowed: boolean) {
    return this.preferences.setUserPreference('receive_phi_in_pushes', isAllowed)
  }
}
