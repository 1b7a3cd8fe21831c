import type { StateParams } from '../../app.routes.ts'
import { PagedList } from '../../clientservices/core/pagedList.ts'
import { tellFailure } from '../../clientservices/core/tellFailure.ts'
import { NavigationService } from '../../clientservices/shell/navigationService.ts'
import { OverlayService } from '../../clientservices/shell/overlayService.ts'
import {
  TherapistSearchService,
  type MatchingTherapist,
} from '../../clientservices/therapy/therapistSearchService.ts'
import { TherapyProductService } from '../../clientservices/therapy/therapyProductService.ts'
import { service } from '../../foundation/reactive.ts'
import { ScreenCtrl, type ScreenState } from '../../foundation/screenCtrl.ts'
import { t } from '../../texts.ts'

type Params = StateParams['app.therapy.upgrade.therapists']

/** The therapists who suit the member, the best match first. */
export class TherapyUpgradeTherapistsCtrl extends ScreenCtrl<Params> {
  private readonly navigation = service(NavigationService)
  private readonly overlays = service(OverlayService)
  private readonly search = service(TherapistSearchService)
  private lastPage = 1

  readonly clinicians = new PagedList<MatchingTherapist>({
    load: async ({ number }) => {
      if (number >= this.lastPage) return []
      const { preferences: wishes, insuranceCarrierId } = this.state.params
      const isInsured = typeof insuranceCarrierId === 'number'
      const { data } = await (isInsured
        ? this.search.getInsuranceClinicians(wishes!, number + 1)
        : this.search.getClinicians(wishes!, number + 1))
      this.lastPage = Math.ceil(data.totalItems / data.itemsPerPage)
      return data.list ?? []
    },
    // Each page shows as it comes.
    pageSize: 1,
  })

  constructor(state: ScreenState<Params>) {
    super(state)
    void this.loadFirst()
  }

  async loadFirst() {
    try {
      await this.overlays.loading.showForPromise(this.clinicians.reload(), `${t('LOADING_THERAPISTS')}...`)
    } catch (error) {
      tellFailure(error, t('THERAPISTS_FETCH_ERROR'))
    }
  }

  loadMore() {
    // The list offers to ask for the page again.
    void this.clinicians.loadMore().catch(() => {})
  }

  onTherapistCardClicked(clinician: MatchingTherapist) {
    const upgradeMethod = this.state.params.upgradeMethod ?? undefined
    void service(TherapyProductService).showTherapistDetailsModal(clinician, { upgradeMethod })
  }

  goBack() {
    this.navigation.goBack()
  }
}
