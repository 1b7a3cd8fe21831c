import type { StateParams } from '../../app.routes.ts'
import { requireNetwork } from '../../clientservices/core/requireNetwork.ts'
import { tellFailure } from '../../clientservices/core/tellFailure.ts'
import { NavigationService } from '../../clientservices/shell/navigationService.ts'
import { OverlayService } from '../../clientservices/shell/overlayService.ts'
import { TherapistSearchService } from '../../clientservices/therapy/therapistSearchService.ts'
import { service } from '../../foundation/reactive.ts'
import { ScreenCtrl, type ScreenState } from '../../foundation/screenCtrl.ts'
import { t } from '../../texts.ts'
import { BaseInsuranceCtrl } from './baseInsuranceCtrl.ts'

type Params = StateParams['app.therapy.upgrade.insurance']

/** On the way to a therapist: who pays for the sessions. */
export class TherapyUpgradeInsuranceCtrl extends ScreenCtrl<Params> {
  private readonly navigation = service(NavigationService)
  private readonly overlays = service(OverlayService)
  private readonly therapists = service(TherapistSearchService)
  readonly form: BaseInsuranceCtrl
  private isSaving = false

  constructor(state: ScreenState<Params>) {
    super(state)
    this.form = this.part(BaseInsuranceCtrl, { location: state.params.location!, requiredMinAge: 18 })
  }

  async submitInsuranceForm() {
    const { form } = this
    form.checkValidate = true
    if (!requireNetwork('UPGRADE_OFFLINE_MESSAGE')) return
    if (this.isSaving || !form.search.isSupported || !form.isValid) return
    const info = form.insuranceInfo
    this.isSaving = true
    try {
      await this.overlays.loading.showForPromise(this.therapists.saveInsuranceInfo(info))
      form.keepOnlyPlan()
      const { insuranceCarrierId } = info
      void this.navigation.navigate('app.therapy.upgrade.preferences', {
        ...this.state.params,
        insuranceCarrierId,
      })
    } catch (error) {
      tellFailure(error, t('INS_UPGRADE_FAILURE_ERROR_TITLE'))
    } finally {
      this.isSaving = false
    }
  }
}
