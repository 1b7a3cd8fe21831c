import { Environment } from '../../clientservices/core/environmentService.ts'
import { GeneralService } from '../../clientservices/core/generalService.ts'
import { tellFailure } from '../../clientservices/core/tellFailure.ts'
import { TherapistSearchService } from '../../clientservices/therapy/therapistSearchService.ts'
import { ModalCtrl } from '../../foundation/modalCtrl.ts'
import { service } from '../../foundation/reactive.ts'
import { stateAbbreviationToName } from '../../helpers/usStates.ts'
import { t } from '../../texts.ts'

/** There is no therapist in the member's state. Answers whether the member wants to hear of the first one. */
export class TherapyUnavailableModalCtrl extends ModalCtrl<{ stateAbbr: string }, boolean> {
  private readonly environment = service(Environment)
  private readonly general = service(GeneralService)
  private readonly search = service(TherapistSearchService)
  readonly stateName = stateAbbreviationToName(this.modalInstance.data.stateAbbr)!
  isAsking = false

  async contactMe() {
    if (this.isAsking) return
    const tell = (text: string) => this.general.showToast(text)
    if (!this.environment.isOnline()) return tell(t('UNABLE_TO_COMPLETE_ACTION'))
    this.isAsking = true
    try {
      await this.search.contactMe(this.modalInstance.data.stateAbbr)
      this.close(true)
      tell(t('CONTACT_ME_SUCCESS', { stateName: this.stateName }))
    } catch (error) {
      tellFailure(error, t('UNABLE_TO_COMPLETE_ACTION'), tell)
    } finally {
      this.isAsking = false
    }
  }

  close(contactRequested: boolean) {
    this.modalInstance.close(contactRequested)
  }
}
