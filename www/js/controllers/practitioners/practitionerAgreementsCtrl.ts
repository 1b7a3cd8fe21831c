import { PreferencesService } from '../../clientservices/account/preferencesService.ts'
import { PracticeAccountService } from '../../clientservices/practitioners/practiceAccountService.ts'
import { NavigationService } from '../../clientservices/shell/navigationService.ts'
import { Controller } from '../../foundation/controller.ts'
import { service } from '../../foundation/reactive.ts'

/** The screen that shows what is to be signed. */
export interface PractitionerAgreementsHost {
  hasSignedTOS(): boolean
  hasSignedBAA(): boolean
  /** After it, the screen checks again. */
  retrieveUserContext(): void
  /** What else waits for a signature, unless that is open. */
  showAgreement(): void
  readonly isAgreementOpen: boolean
  openAgreementsModal(): void
  closeAgreementsModal(): void
}

/** Practitioners sign the terms of their work, and the contract on health information. */
export class PractitionerAgreementsCtrl extends Controller {
  private readonly host: PractitionerAgreementsHost
  showSignTOS = false
  showBAA = false
  agreements = { medProfChecked: false, baaChecked: false }
  /** Another window than that in which members sign. */
  isOpen = false

  constructor(host: PractitionerAgreementsHost) {
    super()
    this.host = host
    this.checkForAgreementsModal()
  }

  checkForAgreementsModal() {
    this.showSignTOS = !this.host.hasSignedTOS()
    this.showBAA = !this.host.hasSignedBAA()
    if (!this.showSignTOS && !this.showBAA) return this.closeAgreementsModal()
    this.agreements = { medProfChecked: !this.showSignTOS, baaChecked: !this.showBAA }
    const isAtWork = service(NavigationService).getCurrentState()?.name.includes('practitioner')
    if (this.isOpen || !isAtWork) return
    this.isOpen = true
    this.host.openAgreementsModal()
  }

  async submitAgreements() {
    if (!this.agreements.baaChecked || !this.agreements.medProfChecked) return
    try {
      await service(PracticeAccountService).baaSigned()
      if (this.showSignTOS)
        await service(PreferencesService).setUserPreference('signed_supplemental_tos', 'true')
    } catch {
      // The window stays for another try.
      return
    }
    this.host.retrieveUserContext()
    this.closeAgreementsModal()
    if (!this.host.isAgreementOpen) this.host.showAgreement()
  }

  closeAgreementsModal() {
    if (!this.isOpen) return
    this.isOpen = false
    this.host.closeAgreementsModal()
  }
}
